-- Numbers, vectors and rotations of the simulation.

assert(L(1):Equals(L(1)))
assert(not L(1):Equals(nil))
assert(not L(1):Equals(1))
assert(not L(1):Equals(V.one))
assert(V(1, 2, 3) == V.FromRaw(10000, 20000, 30000))
assert(V(true, 1, 2, 3) == V.FromRaw(1, 2, 3))
assert(V(L(1), 0.5, 3).y == L.half)
assert(V.half + V.half == V.one)
assert(V.back == -V.forward)
assert(V.down == -V.up)
assert(V.left == -V.right)
assert(V(3, 4, 0).sqrMagnitude == L(25))
assert(V(3, 4, 0):RawSqrMagnitude() == 2500000000)
assert(V(-3, 4, 0).abs == V(3, 4, 0))
do
  local v = V(3, 4, 0)
  assert(v:Normalize(L(10)) == V(6, 8, 0))
  assert(v == V(6, 8, 0))
  assert(v:Normalize() ~= v + v)
end
do
  local v = V(1, 2, 3)
  v:Scale(V(2, 2, 2))
  assert(v == V(2, 4, 6))
  assert(V.Scale(v, V.zero) == V.zero)
end
assert(V.Lerp(V.zero, V(2, 4, 6), L.half) == V(1, 2, 3))
assert(V.Dot(V(1, 2, 3), V.one) == L(6))
assert(V.Cross(V.right, V.up) == V.forward)
assert(V.Distance(V.zero, V(0, 3, 4)) == L(5))
assert(V.one:Equals(V.one))
assert(not V.one:Equals(nil))
assert(V.one:GetHashCode() ~= V.up:GetHashCode())
assert(tostring(V(1, 2, 3)) == '(1,2,3)')
assert(V(1, 2, 3):ToString() == '(1,2,3)')
do
  local v = V(1, 2, 3)
  v[1] = L(7)
  assert(v[0] == L(1))
  assert(v.y == L(7))
  assert(raises(function() return v[3] end))
end
assert(L(2) * V.one == V.one * L(2))
assert(V(1, 2, 3) * V(2, 2, 2) == V(2, 4, 6))
assert(Q.Euler(L(0), L(90), L(0)) == Q.Euler(V(0, 90, 0)))
assert(math.abs(Q.Euler(V(0, 90, 0)).eulerAngles.y:ToFloat() - 90) < 1)
do
  local q = Q(0, 0, 0, 1)
  q.eulerAngles = V(0, 90, 0)
  assert(q == Q.Euler(V(0, 90, 0)))
end
assert(near((Q.LookRotation(V.right) * V.forward).x, 1))
assert(Q.LookRotation(V.right) == Q.LookRotation(V.right, V.up))
do
  local q = Q.identity
  q:SetLookRotation(V.right)
  assert(q == Q.LookAt(V.zero, V.right))
end
assert(Q.Angle(Q.identity, Q.identity) == L.zero)
assert(Q.Dot(Q.identity, Q.identity) == L.one)
do
  local angle, axis = Q.AngleAxis(L(90), V.up):ToAngleAxis()
  assert(math.abs(angle:ToFloat() - 90) < 1)
  assert(near(axis.y, 1))
end
do
  local q = Q(1, 2, 3, 4)
  q:Set(L(0), L(0), L(0), L(2))
  q:Normalize()
  assert(q == Q.Inverse(q))
end
assert(near(Q.Lerp(Q.identity, Q.identity, L.half).w, 1))
assert(near(Q.LerpUnclamped(Q.identity, Q.identity, L(2)).w, 1))
assert(near(Q.Slerp(Q.identity, Q.identity, L(2)).w, 1))
assert(near(Q.SlerpUnclamped(Q.identity, Q.identity, L.one).w, 1))
assert(Q.RotateTowards(Q.identity, Q.identity, L.one) == Q.identity)
assert(Q.identity:Equals(Q.identity))
assert(Q.identity:GetHashCode() ~= 0)
assert(Q.identity[3] == L.one)
assert(#tostring(Q.identity) == 12)
assert(Q.identity:ToString() == '(0, 0, 0, 1)')
assert(filled(function(list) UtilEx.GetListLFloat({5, 6}, list) end, 2))
