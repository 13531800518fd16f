/*
 * Adds nothing of its own around the matched child route.
 */
import { Outlet } from 'react-router-dom'

export function Desk() {
  return <Outlet />
}
