// A frame with a character's portrait in it.
shader Custom/QJ/CharactorImageMask
queue 3000
tag RenderType Transparent
texture _MainTex white
texture _CharactorTex clear
texture _CharactorMaskTex clear
float _Lum 0.7
vector _Pos 1 0 1 0  // the portrait's texture scale and offset: horizontal, then vertical
float _IsGray

pass
blend alpha
depth test
cull none
fog off
fragment
vec4 Fragment() {
  vec4 frame = MainTex();
  vec4 person = CharactorTex(uv * _Pos.xz + _Pos.yw);
  float shown = person.a * CharactorMaskTex(uv).a;
  vec4 c = vec4(mix(frame.rgb, person.rgb * _Lum, shown), max(frame.a, shown)) * color;
  return vec4(mix(c.rgb, vec3(Grey(c.rgb)), _IsGray), c.a);
}
