import { createTexture, drawWhole, openContext, startProgram } from '../players/webGl'

/** Each from 0 to 1: how smooth, how bright, how rosy. */
export interface BeautyParams {
  beauty: number
  brightness: number
  ruddy: number
}

// Smoothing takes the mean of the neighbours that look alike, so that edges stay. They lie on two rings, which is
// cheaper than a whole square and looks the same.
const FSHADER = `
precision mediump float;
uniform sampler2D u_Sampler0;
uniform vec2 u_Step;
uniform vec3 u_Params;
varying vec2 v_TexCoord;

vec3 smoothed(vec3 center) {
  vec3 sum = center;
  float weights = 1.0;
  for (int ring = 1; ring <= 2; ring++) {
    for (int turn = 0; turn < 8; turn++) {
      float angle = (float(turn) + 0.5 * float(ring)) * 0.7854;
      vec3 neighbour = texture2D(u_Sampler0, v_TexCoord + float(ring) * u_Step * vec2(cos(angle), sin(angle))).rgb;
      vec3 difference = neighbour - center;
      float weight = exp(-60.0 * dot(difference, difference));
      sum += neighbour * weight;
      weights += weight;
    }
  }
  return sum / weights;
}

void main() {
  vec3 center = texture2D(u_Sampler0, v_TexCoord).rgb;
  vec3 color = mix(center, smoothed(center), u_Params.x);
  color = 1.0 - pow(1.0 - color, vec3(1.0 + 0.7 * u_Params.y));
  color *= mix(vec3(1.0), vec3(1.1, 0.95, 0.98), u_Params.z);
  gl_FragColor = vec4(color, 1.0);
}`

/** Of the picture's height: how far the outer neighbours lie. */
const REACH = 1 / 120

/** Smooths, brightens and tints the frames of a camera. */
export class BeautyPicture {
  private readonly canvas = new OffscreenCanvas(1, 1)
  private readonly gl = openContext(this.canvas)
  private readonly program = startProgram(this.gl, FSHADER)
  private readonly putFrame = createTexture(this.gl, this.program, 0)
  private readonly step = this.gl.getUniformLocation(this.program, 'u_Step')
  private readonly params = this.gl.getUniformLocation(this.program, 'u_Params')

  /** A new frame of the same size and moment; the given one stays open. */
  treat(frame: VideoFrame, { beauty, brightness, ruddy }: BeautyParams): VideoFrame {
    const { canvas, gl } = this
    const { displayWidth: width, displayHeight: height, timestamp } = frame
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height })
    this.putFrame(frame)
    gl.uniform2f(this.step, ((height / width) * REACH) / 2, REACH / 2)
    gl.uniform3f(this.params, beauty, brightness, ruddy)
    drawWhole(gl)
    return new VideoFrame(canvas, { timestamp })
  }
}
