/** What drawings that fill a whole canvas with one picture have in common. They run in workers. */
const FLOAT_BYTES = 4
// each corner: x, y, and its place in the texture
const CORNERS = new Float32Array([-1, 1, 0, 1, -1, -1, 0, 0, 1, 1, 1, 1, 1, -1, 1, 0])

const VSHADER = `
attribute vec2 a_Position;
attribute vec2 a_TexCoord;
varying vec2 v_TexCoord;
void main() {
  gl_Position = vec4(a_Position, 0.0, 1.0);
  v_TexCoord = a_TexCoord;
}`

/** What kept a drawing from starting; without `context` there is no WebGL here. */
export class DrawingFailure extends Error {
  constructor(
    message: string,
    readonly context = true,
  ) {
    super(message)
  }
}

/** Throws a DrawingFailure, as the others do. */
export function openContext(canvas: OffscreenCanvas): WebGLRenderingContext {
  let status = ''
  canvas.addEventListener('webglcontextcreationerror', (event) => {
    status = (event as WebGLContextEvent).statusMessage
  })
  const gl = canvas.getContext('webgl', { alpha: true, antialias: false, preserveDrawingBuffer: true })
  if (!gl) throw new DrawingFailure(status, false)
  return gl
}

/** Makes the program that colours every point by this source the current one. */
export function startProgram(gl: WebGLRenderingContext, fragmentSource: string): WebGLProgram {
  const program = gl.createProgram()
  for (const [type, source] of [
    [gl.VERTEX_SHADER, VSHADER],
    [gl.FRAGMENT_SHADER, fragmentSource],
  ] as const) {
    const shader = gl.createShader(type)
    if (!shader) throw new DrawingFailure('unable to create shader')
    gl.shaderSource(shader, source)
    gl.compileShader(shader)
    if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS))
      throw new DrawingFailure(`Failed to compile shader: ${gl.getShaderInfoLog(shader)}`)
    gl.attachShader(program, shader)
  }
  gl.linkProgram(program)
  if (!gl.getProgramParameter(program, gl.LINK_STATUS))
    throw new DrawingFailure(`Failed to link program: ${gl.getProgramInfoLog(program)}`)
  gl.useProgram(program)
  placeCorners(gl, program)
  return program
}

function placeCorners(gl: WebGLRenderingContext, program: WebGLProgram) {
  gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer())
  gl.bufferData(gl.ARRAY_BUFFER, CORNERS, gl.STATIC_DRAW)
  for (const [name, offset] of [
    ['a_Position', 0],
    ['a_TexCoord', 2],
  ] as const) {
    const location = gl.getAttribLocation(program, name)
    if (location < 0) throw new DrawingFailure(`Failed to get the storage location of ${name}`)
    gl.vertexAttribPointer(location, 2, gl.FLOAT, false, 4 * FLOAT_BYTES, offset * FLOAT_BYTES)
    gl.enableVertexAttribArray(location)
  }
}

/** A texture that the program reads as `u_Sampler` with its unit. Answers how to put a picture there. */
export function createTexture(gl: WebGLRenderingContext, program: WebGLProgram, unit: number) {
  const texture = gl.createTexture()
  const select = () => {
    gl.activeTexture(gl.TEXTURE0 + unit)
    gl.bindTexture(gl.TEXTURE_2D, texture)
  }
  select()
  for (const side of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T]) gl.texParameteri(gl.TEXTURE_2D, side, gl.CLAMP_TO_EDGE)
  for (const size of [gl.TEXTURE_MIN_FILTER, gl.TEXTURE_MAG_FILTER]) gl.texParameteri(gl.TEXTURE_2D, size, gl.LINEAR)
  gl.uniform1i(gl.getUniformLocation(program, `u_Sampler${unit}`), unit)
  return (picture: VideoFrame) => {
    select()
    gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, true)
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, picture)
  }
}

export function drawWhole(gl: WebGLRenderingContext) {
  gl.viewport(0, 0, gl.canvas.width, gl.canvas.height)
  gl.clear(gl.COLOR_BUFFER_BIT)
  gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4)
}
