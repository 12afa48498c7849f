#pragma once
#include "pack/job.h"

#include <filesystem>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace pack {

struct PackResult {
    int Jobs = 0, Ran = 0, Written = 0, Removed = 0;
    std::vector<std::string> Errors; // for example "tables/MonsterBase.tsv:7 Skill: no row 31012 in MonsterSkill"
};

// A source file of the packer with its checksum. Three entries are no files but lists of names from the game's code:
// "components" for objects, "tasks" for behaviour trees, and "names" for tables.
struct SourceFile {
    std::string_view Name, Checksum;
};

// Packs all files that have changed since the last run, and all files of a rule whose code has changed. Deletes
// assets whose source file no longer exists. A list in the folder `assets` records the last run.
PackResult Pack(const std::filesystem::path& content, const std::filesystem::path& assets,
                std::span<const Rule> rules, std::span<const SourceFile> code = {});

// Runs a single job and returns its assets by name, without writing them to disk. Throws the job's first error.
std::map<std::string, std::string> PackOne(const std::filesystem::path& content, void (*pack)(Job&));

}
