/** A small figure for each character: its letters decide stance, head, look and hands. */
export function TypePicture({ code, color }: { code: string; color: string }) {
  // Taking a string apart gives its letters in order. `INFP` gets the narrower shoulders for I,
  // the hair for N, a curved mouth for F and a wavy line for P. Each drawing asks for one letter
  // only, so any other letter, a small one included, gets the second shape.
  const [openness, view, judgement, order] = code
  return (
    <svg width="40" height="40" viewBox="0 0 40 40" fill="none" strokeLinecap="round" aria-hidden="true">
      <circle cx="20" cy="20" r="20" fill={color} fillOpacity=".45" />
      <path d={openness === 'E' ? 'M8 36c1-10 5-13 12-13s11 3 12 13' : 'M11 36c1-9 4-12 9-12s8 3 9 12'} fill={color} />
      <circle cx="20" cy="15" r="7" fill="#fff" />
      <path
        d={view === 'N' ? 'M12.5 13c1-6 14-7 15 0-4-1-7-3-9-3s-4 2-6 3Z' : 'M13 12.500h14c0-7-14-7-14 0Z'}
        fill="#3b4252"
      />
      <path d="M17.5 15.500h.1M22.5 15.500h.1" stroke="#3b4252" strokeWidth="1.8" />
      <path d={judgement === 'F' ? 'M17.5 18c1.5 1.6 3.5 1.6 5 0' : 'M18 18.600h4'} stroke="#3b4252" />
      <path d={order === 'J' ? 'M16 28h8M16 31h8' : 'M16 29c2-2.5 3 2 5 0s2 1 3 .5'} stroke="#fff" strokeWidth="1.6" />
    </svg>
  )
}
