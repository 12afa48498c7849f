#pragma once
#include "pack/packer.h"
#include "tests/pack/folder.h"

#include <gtest/gtest.h>

// A test with its own small content, which is packed like the game's content.
struct PackedContent : testing::Test {
    TestFolder Content, Assets;
    std::map<std::string, std::string> Files; // packed files, by path in Assets/GameMain/

    std::vector<std::string> PackContent()
    {
        const pack::PackResult packed = pack::Pack(Content.Path, Assets.Path, pack::Rules);
        const std::string root = "Assets/GameMain/";
        Files.clear();
        for (const auto& [name, bytes] : Assets.Files()) {
            if (name.starts_with(root)) Files[name.substr(root.size())] = bytes;
        }
        return packed.Errors;
    }
};
