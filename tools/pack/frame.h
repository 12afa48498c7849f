#pragma once
#include "pack/job.h"

#include <filesystem>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace pack {

struct Packed {
    int Jobs = 0, Ran = 0, Written = 0, Removed = 0;
    std::vector<std::string> Errors; // "tables/MonsterBase.tsv:7 Skill: no row 31012 in MonsterSkill"
};

// What packs, each with its check sum: source files, and what content names of the game: "components" in objects,
// "tasks" in trees, "names" in tables.
struct SourceFile {
    std::string_view Name, Sum;
};

// Packs what has changed since the last time, told by a list beside the assets. Where the code of a rule is another
// one than last time, its files are packed anew. Assets whose source has gone are removed.
Packed Pack(const std::filesystem::path& content, const std::filesystem::path& assets, std::span<const Rule> rules,
            std::span<const SourceFile> code = {});

// What one job writes, and nothing is kept. Its first mistake is thrown.
std::map<std::string, std::string> PackOne(const std::filesystem::path& content, void (*pack)(Job&));

}
