/*
 * Picks a function from a program's table by the first word, and builds the help text from the
 * same table. The table must not be empty, because its first command is the default. NumberAt and
 * NumbersFrom convert the words that a command receives.
 */
#include "engine/base/commands.h"

#include "engine/base/text.h"

#include <algorithm>
#include <cctype>
#include <cstdio>

namespace engine {

std::string Help(const char* program, std::span<const Command> commands)
{
    std::string help;
    for (const Command& command : commands) {
        help += Format("{0} {1}{2}{3}\n", program, command.Word, *command.Arguments ? " " : "", command.Arguments);
        for (const std::string_view line : Split(command.Help, '\n')) help += Format("    {0}\n", line);
    }
    return help;
}

int RunCommand(const char* program, std::span<const Command> commands, const std::vector<std::string>& words)
{
    const std::string word = words.empty() ? "" : words[0];
    if (word == "help" || word == "--help" || word == "-h") {
        std::fputs(Help(program, commands).c_str(), stdout);
        return 0;
    }
    // Here the first word is already an argument, so all words are passed on: "12 --headless"
    // gives the first command both. The cast is needed because isdigit is undefined for negative
    // values.
    if (word.empty() || std::isdigit(uint8_t(word[0]))) return commands.front().Run(words);
    const auto found =
        std::find_if(commands.begin(), commands.end(), [&](const Command& command) { return command.Word == word; });
    if (found == commands.end()) Fail("There is no command \"{0}\".\n\n{1}", word, Help(program, commands));
    // The command does not get its own name.
    return found->Run(Arguments(words).subspan(1));
}

int NumberAt(Arguments arguments, size_t index, int fallback)
{
    return index < arguments.size() ? ToInt(arguments[index]) : fallback;
}

std::vector<int> NumbersFrom(Arguments arguments, size_t index)
{
    std::vector<int> numbers;
    for (size_t i = index; i < arguments.size(); ++i) numbers.push_back(ToInt(arguments[i]));
    return numbers;
}

}
