shader Unlit/Transparent Colored Gray
queue 3000
tag RenderType Transparent
texture _MainTex white

pass
blend alpha
depth test
cull none
fog off
fragment
vec4 Fragment() {
  vec4 c = MainTex() * color;
  return vec4(vec3(Grey(c.rgb)), c.a);
}
