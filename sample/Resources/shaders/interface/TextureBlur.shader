// Blurs a widget's texture. The samples are `_Offset` pixels of the texture apart; 0 gives a sharp picture.
shader Custom/QJ/TextureBlur
queue 3000
tag RenderType Transparent
texture _MainTex white
float _Offset
float _Alpha
float _ColorIntensity

pass
blend alpha
depth test
cull none
fog off
fragment
vec4 Fragment() {
  vec4 sum = MainTex() * 4.0;
  for (int x = -1; x <= 1; ++x) {
    for (int y = -1; y <= 1; ++y) {
      vec2 away = vec2(float(x), float(y));
      if (x != 0 || y != 0) sum += MainTex(uv + away * _Offset * _MainTex_texel.xy);
    }
  }
  vec4 c = sum / 12.0 * color;
  return vec4(c.rgb * _ColorIntensity, c.a * _Alpha);
}
