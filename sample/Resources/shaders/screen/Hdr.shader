// Copies the picture to a smaller target.
shader Lumivex/Hdr
texture _MainTex black
vector _texelSize

pass
depth none
cull none
fragment
#include "Smooth.glsl"
vec4 Fragment() { return Smooth(_texelSize.xy); }
