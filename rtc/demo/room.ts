/** Browsers let a page sound only after a gesture: one here counts for both people. */
const button = document.querySelector<HTMLButtonElement>('.enter')!
button.addEventListener('click', () => {
  button.remove()
  for (let place = 0; place < frames.length; place++) frames[place]!.postMessage('enter', location.origin)
})
