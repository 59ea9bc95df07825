# Its files use several namespaces that have names in common, so each is compiled alone.
set_target_properties(${target} PROPERTIES UNITY_BUILD OFF)
