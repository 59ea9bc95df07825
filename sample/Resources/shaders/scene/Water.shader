// Reflects while somebody draws its reflection.
shader Scene/Water
queue 2800
tag RenderType Transparent
texture _MainTex white
texture _ReflectionTex black
color _Color 0.3 0.5 0.6 0.7
float _OpenRef
float _Reflection 0.5
float _Waves 0.01
global color _WaterColor 1 1 1 1

pass
blend alpha
depth test
fragment
vec4 Fragment() {
#if DETAIL >= 200
  vec2 wave = vec2(sin(world.x * 3.0 + time), cos(world.z * 3.0 + time * 1.3)) * _Waves;
#else
  vec2 wave = vec2(0.0);
#endif
  vec4 c = MainTex(uv * _MainTex_place.xy + _MainTex_place.zw + wave) * _Color;
  c.rgb *= Light() * _WaterColor.rgb;
  vec3 mirrored = ReflectionTex(ScreenPlace() + wave).rgb;
  return vec4(mix(c.rgb, mirrored, _Reflection * step(0.5, _OpenRef)), c.a);
}
