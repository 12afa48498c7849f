#include "engine/base/commands.h"

#include <gtest/gtest.h>

using engine::Arguments, engine::NumberAt;

static constexpr engine::Command Sums[] = {
    {"first", "[NUMBER]", "Returns the number.", [](Arguments arguments) { return NumberAt(arguments, 0, 7); }},
    {"count", "[WORD …]", "Counts the words.", [](Arguments arguments) { return int(arguments.size()); }},
};

TEST(Commands, RunsTheNamedOrTheFirstCommand)
{
    const auto run = [](const std::vector<std::string>& words) { return engine::RunCommand("sum", Sums, words); };
    EXPECT_EQ(run({}), 7);
    EXPECT_EQ(run({"24", "1011"}), 24);
    EXPECT_EQ(run({"first", "3"}), 3);
    EXPECT_EQ(run({"count", "a", "b"}), 2);
    EXPECT_THROW(run({"cuont"}), std::runtime_error);
    EXPECT_THROW(run({"first", "many"}), std::runtime_error);
}
