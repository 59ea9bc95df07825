// A band of light that runs over the surface.
vec4 WithFlow(vec4 c) {
  float wave = fract(uv.y - time * _FlowSpeed) * 2.0 - 1.0;
  float band = max(1.0 - abs(wave) * 6.0, 0.0);
  return vec4(c.rgb + _FlowColor.rgb * (_FlowColor.a * band), c.a);
}
