# Call stacks name the functions that a program exports.
target_link_options(${target} PUBLIC -rdynamic)
