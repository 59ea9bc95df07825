// Two skies, each a picture of all directions or a colour from the horizon up.
shader Scene/Sky
queue 1000
tag RenderType Background
texture _MainTex white
texture _SecondTex white
color _HorizonColor 0.75 0.85 0.95 1
color _TopColor 0.3 0.5 0.8 1
color _SecondHorizonColor 0.95 0.6 0.4 1
color _SecondTopColor 0.2 0.2 0.45 1
global float _SkyBoxRate

pass
fog off
fragment
vec4 Fragment() {
  vec3 to = normalize(world);
  vec2 at = vec2(atan(to.x, to.z) / 6.2831853 + 0.5, asin(clamp(to.y, -1.0, 1.0)) / 3.1415927 + 0.5);
  float height = pow(max(to.y, 0.0), 0.5);
  // The seam between both ends of the picture has no smaller versions.
  vec3 first = textureLod(_MainTex, at, 0.0).rgb * mix(_HorizonColor.rgb, _TopColor.rgb, height);
  if (_SkyBoxRate <= 0.0) return vec4(first, 1.0);
  vec3 second = textureLod(_SecondTex, at, 0.0).rgb * mix(_SecondHorizonColor.rgb, _SecondTopColor.rgb, height);
  return vec4(mix(first, second, _SkyBoxRate), 1.0);
}
