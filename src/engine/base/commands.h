#pragma once
#include <span>
#include <string>
#include <vector>

// The command line of the project's programs. Each program has one table of commands; `--help` prints it.
namespace engine {

using Arguments = std::span<const std::string>; // the words after the command's name

struct Command {
    const char* Word;
    const char* Arguments;                   // the command's arguments in the help text: "[STAGE] [--headless]"
    const char* Help;                        // description of the command; may have several lines
    int (*Run)(engine::Arguments arguments); // returns the exit code
};

std::string Help(const char* program, std::span<const Command> commands);

// Runs the command that the first word names; "help", "--help" and "-h" print the table. Without words, or if the
// first word begins with a digit, runs the first command of the table. Throws if there is no such command.
int RunCommand(const char* program, std::span<const Command> commands, const std::vector<std::string>& words);

int NumberAt(Arguments arguments, size_t index, int fallback); // `fallback`: default for a missing argument
std::vector<int> NumbersFrom(Arguments arguments, size_t index);

}
