import type { RouteObject } from 'react-router-dom'

export const routes: RouteObject[] = [{ path: '*', element: <p>BranticOndrel</p> }]
