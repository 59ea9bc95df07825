// A character's shadow: its mesh, projected onto the ground in the direction of the light. For a second
// material of the mesh's renderer.
shader Scene/Shadow
queue 2450
tag RenderType Shadow
keyword _NOSHADOW
global vector _LightDir 0.5 -0.7 0.5 1
global color _ShadowColor 0 0 0 0.6
global float _ShadowFalloff 0.25
float _GroundHeight

pass
blend alpha
depth test
cull none
once on
offset -1
vertex
void Vertex() {
  float height = max(world.y - _GroundHeight, 0.0);
  vec3 along = _LightDir.xyz / max(-_LightDir.y, 0.1);
  world = vec3(world.x + along.x * height, _GroundHeight + 0.02, world.z + along.z * height);
  extra.x = height;
}

fragment
vec4 Fragment() {
#ifdef _NOSHADOW
  discard;
#endif
  return vec4(_ShadowColor.rgb, _ShadowColor.a * clamp(1.0 - extra.x * _ShadowFalloff, 0.0, 1.0));
}
