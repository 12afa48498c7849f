// Looks for faults with simulated players, above all for lost progress. The table lists the commands. FIRST=1000
// before a command uses other random players, from number 1000 on. Prints logged warnings and errors, and then ends
// with exit code 1.
#include "engine/base/commands.h"
#include "faults/bits.h"
#include "faults/content.h"
#include "faults/deals.h"
#include "faults/finger.h"
#include "faults/kills.h"
#include "faults/newcomer.h"
#include "faults/values.h"

#include <cstdio>
#include <exception>

namespace {

using engine::Arguments, engine::NumberAt;

// Each entry holds the name, the arguments as shown to the user, the help text and the function to
// call. The functions return true for success, while an exit code of 0 means success, hence the
// negation. The numbers in the help texts are written by hand, so whoever changes a default in
// NumberAt has to change the text as well.
constexpr engine::Command Commands[] = {
    {"kills", "[TIMES]",
     "Kills the game at random moments, 200 times unless given. Fails if a player loses anything.\n"
     "The word \"kills\" can be left out.",
     [](Arguments given) -> int { return !Kills(NumberAt(given, 0, 200)); }},
    {"newcomer", "[PLAYERS]",
     "New players read every text, tap twice and go back once, until 1-10 is won. Fails if a player gets stuck.",
     [](Arguments given) -> int { return !Newcomers(NumberAt(given, 0, 100)); }},
    {"finger", "[PRESSES]",
     "Presses random buttons on all pages, 10000 times unless given. Fails if buttons do nothing, or if no "
     "battle can be started afterwards.",
     [](Arguments given) -> int { return !Finger(NumberAt(given, 0, 10000)); }},
    {"bits", "[TIMES]",
     "Changes one random bit in a save and starts the game, 1000 times unless given. Fails if a player loses "
     "anything.",
     [](Arguments given) -> int { return !Bits(NumberAt(given, 0, 1000)); }},
    {"content", "[BITS]",
     "Damages the game's own tables, also with 1000 wrong bits unless given, and starts the game with each. Fails if "
     "a player loses anything.",
     [](Arguments given) -> int { return !Content(NumberAt(given, 0, 1000)); }},
    {"deals", "",
     "Kills the game at each file operation of each purchase and reward. Fails if a player loses anything.",
     [](Arguments) -> int { return !Deals(); }},
    {"values", "", "Puts wrong numbers into saves and opens twenty pages. Fails if the game reports an error.",
     [](Arguments) -> int { return !Values(); }},
};

}

// The try block encloses the whole body, so an exception from any command ends in the handler
// below and not in an abort without a message.
int main(int count, char** words)
try {
    // Leaves out the first word, the name of the program, so argument 0 of a command is the word
    // after its name.
    return engine::RunCommand("faults", Commands, {words + 1, words + count});
} catch (const std::exception& error) {
    // Goes to stderr, apart from the results that the commands print to stdout.
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
