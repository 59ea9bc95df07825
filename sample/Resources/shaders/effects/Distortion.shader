// Hot air: unseen itself, it bends what is behind it.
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
