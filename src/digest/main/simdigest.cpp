// Prints one hash for each part of the simulation. tools/compare_simdigest.sh compares them between builds.
#include <cstdio>

#include "digest/Groups.h"

int main() {
  using namespace digest;
  constexpr struct {
    const char* name;
    void (*run)(Digest&);
  } groups[] = {
      {"numbers", DigestNumbers},       {"vectors", DigestVectors}, {"rotations", DigestRotations},
      {"random", DigestRandom},         {"shapes", DigestShapes},   {"geometry", DigestGeometry},
      {"world", DigestWorld},           {"battle", DigestBattle},   {"plane", DigestPlane},
      {"navigation", DigestNavigation},
  };
  for (const auto& group : groups) {
    Digest digest;
    group.run(digest);
    std::printf("%-12s %016llx\n", group.name, static_cast<unsigned long long>(digest.Value()));
  }
}
