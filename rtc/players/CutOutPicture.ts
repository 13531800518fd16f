/**
 * Draws pictures that carry their own mask: the upper half of a frame is the picture, the lower half says by its red
 * how opaque each point is. Runs in the drawing worker.
 */
const VERTICES = new Float32Array(
  [
    // x, y, and the place in the texture
    [-1, 1, 0, 1],
    [-1, -1, 0, 0],
    [1, 1, 1, 1],
    [1, -1, 1, 0],
  ].flat(),
)
const FLOAT_BYTES = 4

const VSHADER = `
attribute vec2 a_Position;
attribute vec2 a_TexCoord;
varying vec2 v_TexCoord;
void main() {
  gl_Position = vec4(a_Position, 0.0, 1.0);
  v_TexCoord = a_TexCoord;
}`

// Each half is read half a row short of the middle: smoothing would mix mask and picture there.
const fragmentShader = (mixed: boolean) => `
precision mediump float;
uniform sampler2D u_Sampler0;
uniform sampler2D u_Sampler1;
uniform float u_HalfRow;
varying vec2 v_TexCoord;
void main() {
  float row = v_TexCoord.y / 2.0;
  vec3 color = texture2D(u_Sampler0, vec2(v_TexCoord.x, max(0.5 + row, 0.5 + u_HalfRow))).rgb;
  float alpha = texture2D(u_Sampler0, vec2(v_TexCoord.x, min(row, 0.5 - u_HalfRow))).r;
  vec4 person = vec4(color * alpha, alpha);
  gl_FragColor = ${mixed ? 'vec4(texture2D(u_Sampler1, v_TexCoord).rgb * (1.0 - alpha), 1.0 - alpha) + person' : 'person'};
}`

/** What kept the drawing from starting, in the words for the log; without `context` there is no WebGL here. */
export class DrawingFailure extends Error {
  constructor(
    message: string,
    readonly context = true,
  ) {
    super(message)
  }
}

export class CutOutPicture {
  private readonly halfRow: WebGLUniformLocation | null
  private readonly textures: WebGLTexture[]

  private constructor(
    private readonly canvas: OffscreenCanvas,
    private readonly gl: WebGLRenderingContext,
    mixed: boolean,
  ) {
    const program = createProgram(gl, fragmentShader(mixed))
    placeVertices(gl, program)
    this.halfRow = gl.getUniformLocation(program, 'u_HalfRow')
    this.textures = (mixed ? [0, 1] : [0]).map((unit) => createTexture(gl, program, unit))
  }

  /** Throws a DrawingFailure. */
  static on(canvas: OffscreenCanvas, mixed: boolean): CutOutPicture {
    let status = ''
    canvas.addEventListener('webglcontextcreationerror', (event) => {
      status = (event as WebGLContextEvent).statusMessage
    })
    const gl = canvas.getContext('webgl', { alpha: true, antialias: false, preserveDrawingBuffer: true })
    if (!gl) throw new DrawingFailure(status, false)
    return new CutOutPicture(canvas, gl, mixed)
  }

  setFrame(frame: VideoFrame) {
    this.upload(0, frame)
    this.gl.uniform1f(this.halfRow, 0.5 / frame.displayHeight)
  }

  setBackground(picture: VideoFrame) {
    this.upload(1, picture)
  }

  draw() {
    const { gl, canvas } = this
    gl.viewport(0, 0, canvas.width, canvas.height)
    gl.clear(gl.COLOR_BUFFER_BIT)
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4)
  }

  clear() {
    this.gl.clear(this.gl.COLOR_BUFFER_BIT)
  }

  private upload(unit: number, picture: VideoFrame) {
    const { gl } = this
    gl.activeTexture(gl.TEXTURE0 + unit)
    gl.bindTexture(gl.TEXTURE_2D, this.textures[unit]!)
    gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, true)
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, picture)
  }
}

function createProgram(gl: WebGLRenderingContext, fragmentSource: string): WebGLProgram {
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
  return program
}

function placeVertices(gl: WebGLRenderingContext, program: WebGLProgram) {
  gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer())
  gl.bufferData(gl.ARRAY_BUFFER, VERTICES, gl.STATIC_DRAW)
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

function createTexture(gl: WebGLRenderingContext, program: WebGLProgram, unit: number): WebGLTexture {
  const texture = gl.createTexture()
  gl.activeTexture(gl.TEXTURE0 + unit)
  gl.bindTexture(gl.TEXTURE_2D, texture)
  for (const side of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T]) gl.texParameteri(gl.TEXTURE_2D, side, gl.CLAMP_TO_EDGE)
  for (const size of [gl.TEXTURE_MIN_FILTER, gl.TEXTURE_MAG_FILTER]) gl.texParameteri(gl.TEXTURE_2D, size, gl.LINEAR)
  gl.uniform1i(gl.getUniformLocation(program, `u_Sampler${unit}`), unit)
  return texture
}
