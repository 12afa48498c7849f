/*
 * Lists names that the game's code registers, for people who write content. ListTasks makes one
 * object of each task to show its fields with their first values. ListUnused collects the words of
 * all .json and .tsv files and then lists the registered names that are not among them. Both leave
 * out the task named EqualityTaskName.
 */
#include "pack/listing.h"

#include "engine/base/files.h"
#include "engine/base/registry.h"
#include "engine/base/text.h"
#include "engine/trees/definition.h"
#include "engine/world/object.h"
#include "game/battle/population/item_effects.h"
#include "game/run/components.h"
#include "game/run/tasks.h"
#include "pack/suggest_name.h"

#include <regex>

namespace pack {

using namespace engine;

std::string ListTasks()
{
    Tasks tasks;
    game::RegisterTasks(tasks);
    std::string list;
    for (const auto& [name, task] : tasks.All()) {
        if (name == detail::EqualityTaskName) continue;
        // These put a task on one line and shorten whole numbers: 1.0 before a comma or bracket
        // becomes 1, while 1.05 stays.
        static const std::regex breaks("\n *"), zeros("\\.0(?=[,}\\]])");
        const std::string fields =
            std::regex_replace(std::regex_replace(WriteFields(*task.Make()), breaks, ""), zeros, "");
        list += fields == "{}" ? Format("\"{0}\"\n", name) : Format("{\"{0}\": {1}}\n", name, fields);
    }
    return list;
}

std::string ListUnused(const std::filesystem::path& content)
{
    NameSet named;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(content)) {
        const std::string ending = entry.path().extension();
        if (ending != ".json" && ending != ".tsv") continue;
        std::string text = ReadFile(entry.path()).value_or("");
        for (char& letter : text) {
            // "Enemy/Doctor.json" becomes the words Enemy, Doctor and json. A name counts as used
            // wherever it stands, even in a sentence. The cast is needed because isalnum is
            // undefined for negative values.
            if (!std::isalnum(uint8_t(letter)) && letter != '_') letter = ' ';
        }
        for (const std::string_view word : engine::Words(text)) named.emplace(word);
    }

    std::string list;
    // The three lists hold different types, so `nameOf` gets the name from an item: the item
    // itself, the key of a pair or a field.
    const auto add = [&](const char* where, const auto& classes, auto nameOf) {
        for (const auto& item : classes) {
            const std::string name(nameOf(item));
            if (name != detail::EqualityTaskName && !named.contains(name)) list += Format("{0}\t{1}\n", where, name);
        }
    };
    const auto first = [](const auto& entry) { return entry.first; };
    Tasks tasks;
    game::RegisterTasks(tasks);
    add("scenes", Registry<Component>(game::RegisterComponents).Names(), std::identity());
    add("trees", tasks.All(), first);
    add("BattleItem", game::ItemEffect::All(), [](const auto& effect) { return effect.EntityLogic; });
    return list;
}

}
