// Shows the camera's picture as dots of clay, in front of a background from the atlas `_MainTex2`.
shader ClayShader/Clay
texture _MainTex black
texture _MainTex2 white
float _TimeX
float _Distortion
float _DotSize
float _BackGroundX
float _BackGroundY
float _Inverse

pass
depth none
cull none
fragment
vec4 Fragment() {
  vec2 size = max(_DotSize, 1.0) * 8.0 * _MainTex_texel.xy;
  vec2 moved = uv + vec2(sin(_TimeX), cos(_TimeX)) * size * 0.1;
  vec2 middle = (floor(moved / size) + 0.5) * size;
  vec3 c = MainTex(middle).rgb;
  float bright = Grey(c);
  vec2 away = (moved - middle) / size;
  float dot = step(length(away), 0.5 * sqrt(bright)) * step(_Distortion, bright);
  if (_Inverse > 0.5) dot = 1.0 - dot;
  // Shade each dot as if it stood out and the light came from above.
  vec3 clay = c * (1.1 - length(away - vec2(-0.15, 0.15)));
  vec3 behind = MainTex2(vec2(_BackGroundX, _BackGroundY) + uv * 0.25).rgb;
  return vec4(mix(behind, clay, dot), 1.0);
}
