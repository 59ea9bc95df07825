// The runs whose results are hashed; each has a file of its own and a line in main/simdigest.cpp.
#pragma once

#include <functional>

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
// People and monsters of the sample, under random keys.
void DigestBrawl(Digest& digest);
// Many short ones, each with its number as its seed. False when one logged an error or left something behind.
bool DigestFights(int32_t count, const std::function<void(int32_t seed, const Digest& digest)>& done);
void DigestPlane(Digest& digest);
void DigestNavigation(Digest& digest);

}  // namespace digest
