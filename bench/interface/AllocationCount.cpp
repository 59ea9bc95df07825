// The benchmarks count memory as the tests do: CountAllocations() of the header beside it.
#include "tests/collision/AllocationCount.cpp"
