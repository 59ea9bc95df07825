// Keeps only the bright parts of the picture.
shader Lumivex/Hdr_Light
texture _MainTex black

pass
depth none
cull none
fragment
vec4 Fragment() {
  vec4 c = MainTex(uv);
  return vec4(c.rgb * smoothstep(0.6, 1.0, Grey(c.rgb)), c.a);
}
