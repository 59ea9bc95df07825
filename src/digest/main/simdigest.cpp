// Prints a hash for each part of the simulation, or for each of many short fights. tools/compare_simdigest.sh
// compares them between builds.
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "digest/Groups.h"

namespace {

// Pads the name to 12 characters and the hash to 16 hexadecimal digits, so that the lines of two
// runs align.
void Print(const char* name, const digest::Digest& digest) {
  std::printf("%-12s %016llx\n", name, static_cast<unsigned long long>(digest.Value()));
}

}  // namespace

// The exit status is 0 on success, 1 if `DigestFights` returns false and 2 for wrong arguments.
int main(int argc, char** argv) {
  using namespace digest;
  if (argc == 3 && std::strcmp(argv[1], "--fights") == 0) {
    const bool clean = DigestFights(std::atoi(argv[2]), [](int32_t seed, const Digest& digest) {
      Print(("fight " + std::to_string(seed)).c_str(), digest);
    });
    return clean ? 0 : 1;
  }
  if (argc != 1) {
    std::fprintf(stderr, "usage: simdigest [--fights COUNT]\n");
    return 2;
  }
  constexpr struct {
    const char* name;
    void (*run)(Digest&);
  } groups[] = {
      {"numbers", DigestNumbers}, {"vectors", DigestVectors},       {"rotations", DigestRotations},
      {"random", DigestRandom},   {"shapes", DigestShapes},         {"geometry", DigestGeometry},
      {"world", DigestWorld},     {"battle", DigestBattle},         {"brawl", DigestBrawl},
      {"plane", DigestPlane},     {"navigation", DigestNavigation},
  };
  for (const auto& group : groups) {
    // A new digest for each group keeps a difference in one group out of the hashes printed after
    // it.
    Digest digest;
    group.run(digest);
    Print(group.name, digest);
  }
}
