/** The look of antd's controls, computed from the same tokens as our own styles. */
import { theme, type ThemeConfig } from 'antd'

/**
 * @param fontOffset pixels that the user's font-size level adds to the page
 * @param ground where the controls stand, if that part has the other theme than the page
 */
export function componentTheme(mode: 'light' | 'dark', fontOffset = 0, ground = document.documentElement): ThemeConfig {
  const styles = getComputedStyle(ground)
  const ui = (name: string): string => styles.getPropertyValue(`--ui-${name}`).trim()
  const pixels = (name: string): number => Number.parseFloat(ui(name)) || 0
  const font = (size: number): number => size + fontOffset

  const heights = {
    controlHeight: pixels('control-height'),
    controlHeightSM: pixels('control-height-small'),
    controlHeightLG: pixels('control-height-large'),
  }
  const radius = pixels('control-radius')
  const field = {
    ...heights,
    borderRadius: radius,
    activeBorderColor: ui('focus'),
    hoverBorderColor: ui('control-border-hover'),
  }
  const floating = `0 0 0 1px ${ui('border')}, ${ui('shadow')}`
  const withoutShadow = { activeShadow: 'none', errorActiveShadow: 'none', warningActiveShadow: 'none' }
  const checked = {
    colorPrimary: ui('control-checked'),
    colorPrimaryHover: ui('control-checked'),
    colorWhite: ui('on-primary'),
    // an empty box or circle has nothing but its border
    colorBorder: ui('border-strong'),
  }
  const colors = {
    colorSuccess: ui('success'),
    colorSuccessBg: ui('success-bg'),
    colorSuccessBorder: ui('success'),
    colorError: ui('error'),
    colorErrorBg: ui('error-bg'),
    colorErrorBorder: ui('error'),
    colorWarning: ui('warning'),
    colorWarningBg: ui('warning-bg'),
    colorWarningBorder: ui('warning'),
    colorInfo: ui('info'),
    colorInfoBg: ui('info-bg'),
    colorInfoBorder: ui('info'),
    colorPrimary: ui('primary'),
    colorPrimaryHover: ui('primary-hover'),
    colorPrimaryActive: ui('primary-hover'),
  }

  const derive = mode === 'dark' ? theme.darkAlgorithm : theme.defaultAlgorithm

  return {
    // the algorithm derives shades from the colours it is given: these stay as they are
    algorithm: (seed) => ({ ...derive(seed), ...colors }),
    token: {
      ...colors,
      ...heights,
      fontFamily: ui('font'),
      fontSize: font(14),
      fontSizeSM: font(12),
      fontSizeLG: font(16),
      borderRadius: radius,
      borderRadiusSM: pixels('control-radius-small'),
      borderRadiusLG: pixels('modal-radius'),
      colorText: ui('text'),
      colorTextSecondary: ui('text-secondary'),
      colorTextTertiary: ui('muted'),
      colorTextDescription: ui('text-secondary'),
      colorTextQuaternary: ui('caption'),
      colorTextDisabled: ui('caption'),
      // underlined in `page.css`
      colorLink: ui('text'),
      colorLinkHover: ui('text'),
      colorLinkActive: ui('text'),
      colorTextPlaceholder: ui('text-secondary'),
      colorTextLightSolid: ui('on-primary'),
      colorBgContainer: ui('surface'),
      colorBgElevated: ui('surface'),
      colorBgContainerDisabled: ui('canvas'),
      colorBorder: ui('control-border'),
      colorBorderSecondary: ui('border'),
      colorFillAlter: ui('surface-muted'),
      // the title bar above the page gets the same
      colorBgMask: ui('veil'),
      // entries of lists; the derived ones are shades of the primary colour, too dark for text
      controlItemBgHover: ui('control-hover'),
      controlItemBgActive: ui('surface-muted'),
      controlItemBgActiveHover: ui('hover'),
      controlOutline: 'transparent',
      lineWidthFocus: 2,
      boxShadowSecondary: floating,
      boxShadowTertiary: '0 1px 2px #00000014',
    },
    components: {
      Button: {
        ...heights,
        borderRadius: radius,
        paddingInline: pixels('control-padding'),
        paddingInlineSM: 8,
        contentFontSizeSM: font(12),
        fontWeight: 400,
        iconGap: 8,
        defaultColor: ui('text'),
        defaultBg: ui('surface'),
        defaultBorderColor: ui('control-border'),
        defaultHoverColor: ui('text'),
        defaultHoverBg: ui('control-hover'),
        defaultHoverBorderColor: ui('control-border-hover'),
        defaultActiveColor: ui('text'),
        defaultActiveBg: ui('surface-muted'),
        defaultActiveBorderColor: ui('control-border-hover'),
        dangerColor: ui('on-primary'),
        primaryShadow: 'none',
        defaultShadow: 'none',
        dangerShadow: 'none',
      },
      Switch: {
        trackMinWidth: 34,
        trackHeight: 20,
        handleSize: 16,
        trackPadding: 2,
        trackMinWidthSM: 24,
        trackHeightSM: 14,
        handleSizeSM: 10,
        handleBg: '#ffffff',
        handleShadow: '0 1px 2px #00000014',
        colorPrimary: ui('switch-on'),
        colorPrimaryHover: ui('switch-on-hover'),
        colorTextQuaternary: ui('switch-off'),
        colorTextTertiary: ui('control-border-hover'),
      },
      Checkbox: { ...checked, controlInteractiveSize: 16, borderRadiusSM: 4 },
      Radio: { ...checked, radioSize: 16, dotSize: 7 },
      Slider: {
        // leaves the names below the rail as much room as they take
        controlHeightLG: 32 + fontOffset,
        railBg: ui('border'),
        railHoverBg: ui('control-border-hover'),
        dotBorderColor: ui('border-strong'),
        fontSize: font(12),
        colorText: ui('text-secondary'),
      },
      Input: { ...field, ...withoutShadow, paddingInline: 12 },
      InputNumber: { ...field, ...withoutShadow },
      Select: {
        ...field,
        borderRadiusLG: radius,
        activeOutlineColor: 'transparent',
        optionHeight: 32,
        optionSelectedBg: ui('surface-muted'),
        optionSelectedColor: ui('text'),
        optionSelectedFontWeight: 500,
        optionActiveBg: ui('hover'),
      },
      Cascader: { optionSelectedFontWeight: 500, dropdownHeight: 200 },
      DatePicker: { ...field, borderRadiusLG: pixels('card-radius') },
      Segmented: {
        // as high as the search field beside it
        controlHeight: 32,
        trackPadding: 2,
        trackBg: ui('surface-muted'),
        borderRadius: radius,
        itemColor: ui('text-secondary'),
        itemHoverColor: ui('text'),
        itemHoverBg: ui('hover'),
        // what is chosen lies above the track, also where that is dark
        itemSelectedBg: ui(mode === 'dark' ? 'border' : 'surface'),
        itemSelectedColor: ui('text'),
      },
      // with a line of 22 pixels an item is as high as any other control
      Dropdown: { borderRadiusLG: radius, paddingBlock: 5, controlItemBgHover: ui('surface-muted') },
      Popover: { colorBgElevated: ui('surface'), borderRadiusLG: pixels('card-radius') },
      // the viewer is dark in both themes
      Image: {
        colorBgMask: ui('picture-veil'),
        colorTextLightSolid: '#ffffff',
        previewOperationColor: '#ffffffd9',
        previewOperationHoverColor: '#ffffff',
        previewOperationColorDisabled: '#ffffff40',
      },
      Tooltip: {
        colorBgSpotlight: ui('tooltip-bg'),
        colorTextLightSolid: '#ffffff',
        fontSize: font(12),
        borderRadius: 6,
      },
      Modal: {
        boxShadow: floating,
        borderRadiusLG: pixels('modal-radius'),
        contentBg: ui('surface'),
        headerBg: ui('surface'),
        titleColor: ui('text'),
        titleFontSize: font(16),
      },
      Alert: { borderRadiusLG: radius },
      Tag: { defaultBg: ui('surface-muted'), defaultColor: ui('text-secondary'), borderRadiusSM: 6 },
      Tabs: {
        itemColor: ui('text-secondary'),
        itemSelectedColor: ui('text'),
        itemHoverColor: ui('text'),
        inkBarColor: ui('primary'),
      },
      Message: {
        boxShadow: floating,
        contentPadding: '4px 12px 4px 18px',
        borderRadiusLG: 8,
        fontSize: font(14),
        lineHeight: 24 / 14,
        fontWeightStrong: 380,
        zIndexPopup: 1010,
      },
    },
  }
}
