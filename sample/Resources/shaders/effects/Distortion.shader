// Hot air, which distorts the picture behind it. This shader draws nothing visible; DistortionOnly.shader
// draws the same objects into the mask that says where the picture is distorted.
shader Particles/Distortion
queue 3000
tag RenderType Distortion
texture _MainTex white
float _Strength 1

pass
color off
depth test
fragment
vec4 Fragment() { return vec4(0.0); }
