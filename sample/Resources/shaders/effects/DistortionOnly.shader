// Replaces the shaders of all objects while the mask for hot air is drawn. The brighter a pixel of the mask,
// the more the main camera's picture is distorted there.
shader DistortionTool/RenderType
queue 2000
texture _MainTex white
color _Color 1 1 1 1
float _Strength 1

pass
replaces RenderType Distortion
blend add
depth test
cull none
fog off
fragment
vec4 Fragment() { return vec4(vec3(MainTex().r * _Strength), MainTex().a * color.a); }

pass
replaces RenderType Opaque Glow
hides on
fog off
fragment
vec4 Fragment() { return vec4(0.0, 0.0, 0.0, 1.0); }

pass
replaces RenderType Transparent GlowBlended
hides on
blend alpha
depth test
cull none
fog off
fragment
vec4 Fragment() { return vec4(0.0, 0.0, 0.0, MainTex().a * _Color.a * color.a); }
