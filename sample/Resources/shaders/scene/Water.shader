// Water. It shows a reflection while one is rendered for it, and ripples that the component Wave starts.
shader Scene/Water
queue 2800
tag RenderType Transparent
texture _MainTex white
texture _ReflectionTex black
color _Color 0.3 0.5 0.6 0.7
float _OpenRef
float _Reflection 0.5
float _Waves 0.01
float _UseWave
float _DistanceFactor
float _TimeFactor
float _TotalFactor
float _WaveWidth
floats _StartPosX 3
floats _StartPosY 3
floats _CurWaveDis 3
global color _WaterColor 1 1 1 1

pass
blend alpha
depth test
fragment
// Returns the sum of three ripples. Each is a ring of small waves that grows around its start; the waves are
// highest at the distance `_CurWaveDis` from the start.
vec2 Ripples() {
  vec2 all = vec2(0.0);
  for (int i = 0; i < 3; ++i) {
    vec2 way = uv - vec2(_StartPosX[i], _StartPosY[i]);
    float far = length(way);
    float height = max(_WaveWidth - abs(_CurWaveDis[i] - far), 0.0) * _TotalFactor * 0.01;
    all += way / max(far, 0.0001) * sin(far * _DistanceFactor + time * _TimeFactor) * height;
  }
  return all;
}
vec4 Fragment() {
#if DETAIL >= 200
  vec2 wave = vec2(sin(world.x * 3.0 + time), cos(world.z * 3.0 + time * 1.3)) * _Waves;
  vec2 ripples = _UseWave > 0.5 ? Ripples() : vec2(0.0);
  wave += ripples;
#else
  vec2 wave = vec2(0.0), ripples = wave;
#endif
  vec4 c = MainTex(uv * _MainTex_place.xy + _MainTex_place.zw + wave) * _Color;
  // Brighten one side of each wave, as if the sun shone on it.
  c.rgb *= Light() * _WaterColor.rgb * (1.0 + (ripples.x + ripples.y) * 10.0);
  vec3 mirrored = ReflectionTex(ScreenPlace() + wave).rgb;
  return vec4(mix(c.rgb, mirrored, _Reflection * step(0.5, _OpenRef)), c.a);
}
