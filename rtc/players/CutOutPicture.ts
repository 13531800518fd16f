import { createTexture, drawWhole, openContext, startProgram } from './webGl'

// Each half is read half a row short of the middle: smoothing would mix mask and picture there.
const fragmentShader = (mixed: boolean) => `
precision mediump float;
uniform sampler2D u_Sampler0;
uniform sampler2D u_Sampler1;
uniform float u_HalfRow;
varying vec2 v_TexCoord;
void main() {
  float row = v_TexCoord.y / 2.0;
  vec3 color = texture2D(u_Sampler0, vec2(v_TexCoord.x, 0.5 + max(row, u_HalfRow))).rgb;
  float alpha = texture2D(u_Sampler0, vec2(v_TexCoord.x, min(row, 0.5 - u_HalfRow))).r;
  vec4 person = vec4(color * alpha, alpha);
  gl_FragColor = ${mixed ? 'vec4(texture2D(u_Sampler1, v_TexCoord).rgb * (1.0 - alpha), 1.0 - alpha) + person' : 'person'};
}`

/**
 * Draws pictures that carry their own mask: the upper half of a frame is the picture, the lower half says by its red
 * how opaque each point is. With `mixed` a background fills what is cut away.
 */
export class CutOutPicture {
  private readonly gl: WebGLRenderingContext
  private readonly halfRow: WebGLUniformLocation | null
  private readonly putFrame: (picture: VideoFrame) => void
  readonly setBackground: (picture: VideoFrame) => void

  /** Throws a DrawingFailure. */
  constructor(canvas: OffscreenCanvas, mixed: boolean) {
    this.gl = openContext(canvas)
    const program = startProgram(this.gl, fragmentShader(mixed))
    this.halfRow = this.gl.getUniformLocation(program, 'u_HalfRow')
    this.putFrame = createTexture(this.gl, program, 0)
    this.setBackground = createTexture(this.gl, program, 1)
  }

  setFrame(frame: VideoFrame) {
    this.putFrame(frame)
    this.gl.uniform1f(this.halfRow, 0.5 / frame.displayHeight)
  }

  draw() {
    drawWhole(this.gl)
  }

  clear() {
    this.gl.clear(this.gl.COLOR_BUFFER_BIT)
  }
}
