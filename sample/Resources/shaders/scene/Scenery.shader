// Buildings, rocks and other scenery that doesn't move.
shader Custom/QJ/MoblieDiffuseScene
queue 2000
tag RenderType Opaque
texture _MainTex white
color _Color 1 1 1 1
global color _SceneColor 1 1 1 1

pass
fragment
vec4 Fragment() {
  vec4 c = MainTex() * _Color;
  return vec4(c.rgb * Light() * _SceneColor.rgb, c.a);
}
