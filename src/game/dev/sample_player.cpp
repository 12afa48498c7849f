/*
 * Saves each JSON file of a folder through DBService as one module, named by the file without its
 * extension.
 */
#include "game/dev/sample_player.h"

#include "engine/base/files.h"
#include "game/save/db_service.h"

#include <filesystem>

namespace game {

void WriteSamplePlayer(const std::string& from, const std::string& dataFolder)
{
    DBService service;
    service.SetFolder(dataFolder);
    for (const auto& file : std::filesystem::directory_iterator(from)) {
        const std::string json = engine::ReadFile(file.path().string()).value_or("");
        const std::string module = file.path().stem().string();
        // Item is saved as it stands; the other modules go through WrapModule.
        service.Save(module, module == "Item" ? json : WrapModule(json));
    }
}

}
