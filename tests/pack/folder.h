#pragma once
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <string>
#include <unistd.h>

// A folder of its own that goes with the test.
struct TestFolder {
    std::filesystem::path Path;

    TestFolder()
    {
        std::string name = (std::filesystem::temp_directory_path() / "cinderhold-XXXXXX").string();
        Path = mkdtemp(name.data());
    }
    ~TestFolder()
    {
        std::error_code error;
        std::filesystem::remove_all(Path, error);
    }
    void Write(const std::string& name, const std::string& text) const
    {
        std::filesystem::create_directories((Path / name).parent_path());
        std::ofstream(Path / name, std::ios::binary) << text;
    }
    std::map<std::string, std::string> Files() const
    {
        std::map<std::string, std::string> files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(Path)) {
            if (!entry.is_regular_file()) continue;
            std::ostringstream text;
            text << std::ifstream(entry.path(), std::ios::binary).rdbuf();
            files[entry.path().lexically_relative(Path).generic_string()] = text.str();
        }
        return files;
    }
};
