#include "engine/app/settings.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/gui/gui.h"
#include "engine/gui/inspect.h"
#include "game/core/constants.h"
#include "game/data/rows/system.h"
#include "game/dev/sample_player.h"
#include "tests/test_game.h"

using namespace engine;
using namespace game;

namespace {

// Each form as its own Sample shows it, to a player half-way through the game: whatever it binds is there, and no
// text is cut, no button covered or too small, in either language, on short screens and long ones.
TEST(Forms, AllOpenAndFitTheScreen)
{
    const TemporaryFolder folder;
    for (const auto& [language, height] : {std::pair{Language::ChineseSimplified, 1200}, {Language::English, 1440}}) {
        WriteSamplePlayer("content/samples/player", folder.Path);
        TestGameOptions options;
        options.DataFolder = folder.Path;
        options.Prepare = [speaks = language] {
            The<Settings>().Set(Constant::Setting::Language, LanguageName(speaks));
        };
        TestGame game(options);
        The<Gui>().SetWindow({720, float(height)});
        int seen = 0;
        for (const DRUIForm* row : Rows<DRUIForm>().All()) {
            const UIFormId id = UIFormId(row->Id);
            auto& forms = The<engine::Forms>();
            if (!forms.Has(id)) continue;
            const bool isAlwaysOpen = forms.Find(id) != nullptr;
            const Form* form = game.Open(id, forms.Sample(id));
            ASSERT_TRUE(form) << row->AssetName;
            for (const float seconds : {0.8f, 4.2f}) { // some are soon gone, others show their best last
                game.Run(seconds);
                if (!forms.Find(id)) break;
                for (const std::string& trouble : gui::Inspect(*form->Widgets())) ADD_FAILURE() << trouble;
            }
            if (!isAlwaysOpen) forms.Close(id);
            game.Run(1 / 60.f);
            ++seen;
        }
        EXPECT_GT(seen, 10);
    }
}

}
