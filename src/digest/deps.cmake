# Compiles each file alone, as several namespaces used here have names in common.
set_target_properties(${target} PROPERTIES UNITY_BUILD OFF)
