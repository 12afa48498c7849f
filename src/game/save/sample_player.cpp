/*
 * Turns a folder of JSON files into saved modules: a file's name without its extension becomes the
 * module name, and its text is wrapped unless the module is "Item".
 */
#include "game/save/sample_player.h"

#include "game/save/db_service.h"

#include <filesystem>
#include <fstream>
#include <iterator>

namespace game {

void WriteSamplePlayer(const std::string& from, const std::string& dataFolder)
{
    DBService service;
    service.SetFolder(dataFolder);
    for (const auto& file : std::filesystem::directory_iterator(from)) {
        std::ifstream stream(file.path(), std::ios::binary);
        const std::string json{std::istreambuf_iterator<char>(stream), {}}, module = file.path().stem().string();
        service.Save(module, module == "Item" ? json : WrapModule(json));
    }
}

}
