// Counts allocations, as in the tests; see CountAllocations() in tests/collision/AllocationCount.h.
#include "tests/collision/AllocationCount.cpp"
