// The help text of the program `match`. ./play --help prints it out of this file, as there may be no program
// yet.
#pragma once

namespace matches {

// Holds the help as one raw string, so line breaks and indentation appear just as typed, and the
// text must not contain a closing parenthesis followed by a quotation mark, which would end it.
// The number after a semicolon is the default, such as 30 for --seconds or 4 for --jobs. Nothing
// ties these words to the code: whoever changes a default or limit in MatchOptions.h, or an entry
// of the table in MatchOptions.cpp, must change them here too. The option --alone belongs to
// ./play and has no entry in that table.
constexpr const char* kUsage = R"(usage: ./play [CONTENT-FOLDER] [OPTION...]
       match [OPTION...] PACKED-CONTENT

Starts a game server and clients, lets them play and compares every frame. Also fails if a simulated player's tap
does nothing or two things. ./play takes the content of sample/ unless told another folder. With --alone as its first
option it starts one client without any server; see ./play --alone --help.

  --seconds N          how long the battle lasts at most; 30
  --players N          so many clients, up to ten; 2
  --map NAME           meadow, or ruins with walls and doors; --seeds plays on both
  --fill N             so many bots join the players; 4 in the ruins, else none
  --seed N             other fingers of the players
  --fps N,M            frames a second that the clients show; 60,60
  --transport NAME     tcp or kcp
  --link CONDITION,... of the network: delay=MS jitter=MS loss=% reorder=%
  --cut MS             the first client loses its connection then
  --away MS            for so long; 3000
  --restart MS         the first client is killed then, and started anew
  --before PLACE,...   the first client has left other matches before, in the middle: loading, battle, victory or
                       result, where it lost its connection; or preview, a page of the lobby that was closed while
                       its fighter loaded
  --late MS            its bundles take up to so much longer to load, and come in another order
  --wait MS            the last client starts so much later; the others use their sticks meanwhile
  --last-blow          the match ends while a fighter's state shows a camera of its own
  --story              the stage shows entrances, a dialogue and a cutscene, from the 5th to about the 23rd second. If
                       the first client is cut off or restarted, it checks that its player stands still on return and
                       can move at once
  --changes            the players only attack and change weapons, less than 0.3 seconds apart. Each tap must do one thing
  --trouble            the players are hit, given other weapons, led to the treasure box and locked while they tap. Each
                       tap must do one thing at most. With --story there are cutscenes, too
  --hostile            one more takes part, who sends what no client would
  --plain              messages travel as JSON texts, without schemas; with --hostile also those that can't be read
  --client1 PROGRAM    another build of the client for that side
  --client2 PROGRAM    the same for the other side
  --work FOLDER        for logs and dumps; build/match for ./play
  --draws              the dumps tell where each random number was drawn; slow
  --show               the first client draws; ./play does so by itself
  --displays KIND,...  of the battle, one client after the other: whole, poor (parts are missing), failing (its
                       scripts throw) or none
  --auto               nobody sits before the window: scripts play there too, and tell how long they had to wait for
                       each page, for the battle and for the picture that answers a touch
  --no-replay          does not play the recorded battle again
  --seeds FIRST-LAST   many matches; each has its own network and frame rates
  --jobs N             so many of them at once; 4
  --bots N             N matches of bots alone instead, without a network and as fast as they run
)";

}  // namespace matches
