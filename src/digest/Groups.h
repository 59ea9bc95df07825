// The runs whose results are hashed; each has a file of its own and a line in main/simdigest.cpp.
#pragma once

#include "digest/Digest.h"

namespace digest {

void DigestNumbers(Digest& digest);
void DigestVectors(Digest& digest);
void DigestRotations(Digest& digest);
void DigestRandom(Digest& digest);
void DigestShapes(Digest& digest);
void DigestGeometry(Digest& digest);
void DigestWorld(Digest& digest);
void DigestBattle(Digest& digest);
void DigestPlane(Digest& digest);
void DigestNavigation(Digest& digest);

}  // namespace digest
