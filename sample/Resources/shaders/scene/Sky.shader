// Blends two skies by `_SkyBoxRate`: 0 shows the first one, 1 the second. Each has a colour at the horizon
// and one at the top.
shader Scene/Sky
queue 1000
tag RenderType Background
color _HorizonColor 0.75 0.85 0.95 1
color _TopColor 0.3 0.5 0.8 1
color _SecondHorizonColor 0.95 0.6 0.4 1
color _SecondTopColor 0.2 0.2 0.45 1
global float _SkyBoxRate

pass
fog off
fragment
vec4 Fragment() {
  float height = sqrt(max(normalize(world).y, 0.0));
  vec4 horizon = mix(_HorizonColor, _SecondHorizonColor, _SkyBoxRate);
  return mix(horizon, mix(_TopColor, _SecondTopColor, _SkyBoxRate), height);
}
