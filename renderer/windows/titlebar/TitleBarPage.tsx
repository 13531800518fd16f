export function TitleBarPage() {
  return <header aria-label="窗口标题栏" />
}
