// The calculations whose results are hashed; each has its own file and a line in main/simdigest.cpp.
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
// Fights of characters from the content in sample/, with random input.
void DigestBrawl(Digest& digest);
// Runs `count` short fights with the seeds 0 to count - 1. False if one logged an error or left objects
// behind.
bool DigestFights(int32_t count, const std::function<void(int32_t seed, const Digest& digest)>& done);
void DigestPlane(Digest& digest);
void DigestNavigation(Digest& digest);

}  // namespace digest
