/*
 * Connects the interface with the rest of the game by giving it functions for texts, figures and
 * effects. They look things up at the time of the call, so they can be set before the tables and
 * texts are loaded.
 */
#include "game/ui/gui_sources.h"

#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/assets.h"
#include "engine/gui/gui.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "game/core/asset_names.h"
#include "game/core/engine_names.h"
#include "game/data/rows/system.h"

namespace game {

void FillGuiSources()
{
    engine::GuiSources& sources = The<engine::Gui>().Sources;
    sources.Text = [](const std::string& key) { return The<engine::Texts>().Find(key); };
    sources.Figure = [](const std::string& address) { // "Vertan/vertan_role_10011": hero 1001, first outfit
        constexpr std::string_view before = "Vertan/vertan_role_";
        // At least two characters must follow the prefix, because the last one, the outfit, is cut
        // off: "10011" becomes "Role1001".
        if (!address.starts_with(before) || address.size() < before.size() + 2) return std::string();
        return "Role" + address.substr(before.size(), address.size() - before.size() - 1);
    };
    sources.Effect = [](int id, Scope& scope, std::function<void(Ref<engine::SceneObject>)> then) {
        const DRUIEffect* row = engine::Rows<DRUIEffect>().Find(id);
        // Without a row `then` is not called at all, whereas a failed load calls it with null.
        if (!row) return LogOnce(engine::Level::Warning, "interface effect {0} does not exist", id);
        const auto effect =
            The<engine::Assets>().Load<engine::Template>(AssetUtility::GetEffectAsset(row->AssetName));
        scope.When(effect, [then](const engine::Asset<engine::Template>& loaded) {
            if (!loaded) return then(nullptr);
            then(&The<engine::World>().Make(*loaded.Get()));
        });
    };
}

}
