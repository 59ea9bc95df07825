// A mirror. It always shows `_ReflectionTex`; unlike Water.shader it has no switch `_OpenRef` for the
// reflection.
shader Scene/Mirror
queue 2000
tag RenderType Opaque
texture _ReflectionTex grey
color _Color 1 1 1 1

pass
fog off
fragment
vec4 Fragment() { return vec4(ReflectionTex(ScreenPlace()).rgb * _Color.rgb, 1.0); }
