/*
 * Gives tests a temporary folder in which they write files by relative path, creating the folders
 * between, and read back one file or all of them.
 */
#pragma once
#include "engine/base/files.h"

#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <string>

// A temporary folder that is deleted after the test.
struct TestFolder : private engine::TemporaryFolder {
    // The base class is private, so tests reach the path through this copy.
    const std::filesystem::path Path = TemporaryFolder::Path;

    void Write(const std::string& name, const std::string& text) const
    {
        std::filesystem::create_directories((Path / name).parent_path());
        std::ofstream(Path / name, std::ios::binary) << text;
    }
    std::string Read(const std::string& name) const { return engine::ReadFile(Path / name).value(); }
    std::map<std::string, std::string> Files() const // contents by path
    {
        std::map<std::string, std::string> files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(Path)) {
            if (!entry.is_regular_file()) continue;
            std::ostringstream text;
            text << std::ifstream(entry.path(), std::ios::binary).rdbuf();
            // Uses "/" on every platform, so tests can compare and cut the paths as plain text.
            files[entry.path().lexically_relative(Path).generic_string()] = text.str();
        }
        return files;
    }
};
