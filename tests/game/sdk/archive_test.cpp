/*
 * Checks that progress moves between two devices through a shared cloud folder, and that a
 * cancelled, refused or failed transfer leaves it alone. The fixture gives each device its own
 * data folder but the same platform config, so a game started as "old" uploads what a game started
 * as "new" downloads later. Transfers go through the buttons of the settings form, and
 * CloudArchive::Text() serves as a snapshot of the progress before and after. Damaged archives
 * skip the form and go straight to Restore().
 */
#include "engine/app/settings.h"
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "game/core/asset_names.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/setting_keys.h"
#include "game/core/setting_manager.h"
#include "game/dev/sample_player.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/save/check_sum.h"
#include "game/sdk/cloud_archive.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

namespace {

// Two devices and the cloud folder that they share.
struct TwoDevices {
    engine::TemporaryFolder Folder;
    // Built from Folder.Path, so it must stay declared after Folder.
    std::string Archive = Folder.Path + "/Cloud/GameData.json";

    TwoDevices()
    {
        engine::WriteFile(Folder.Path + "/content/" + AssetUtility::GetConfigAsset("platform"),
                          Format(R"({"ArchiveFolder":"{0}/Cloud","SettingPanel":2})", Folder.Path));
    }
    TestGameOptions Device(const std::string& name) const
    {
        return {.DataFolder = Folder.Path + "/" + name, .Content = {"build/assets", Folder.Path + "/content"}};
    }
    // Starts at the lobby menu, so a caller closes SettingForm before it asks for a second
    // transfer.
    static void RequestTransfer(TestGame& game, const std::string& button)
    {
        game.Press("MenuForm.main.top.top.settingBtn");
        game.Run(0.3f);
        game.Press("SettingForm.window.settingPanel.archive");
        game.Run(0.3f);
        game.Press("SettingForm.archivePanel.panel." + button);
        game.RunUntil([&] { return game.At("MaskForm").PageIndex() == 0; });
        game.Run(0.3f);
    }
    // Compares two archives key by key, so that a failure names the difference.
    static void ExpectEqual(const std::string& a, const std::string& b)
    {
        engine::OrderedMap<std::string, engine::OrderedMap<std::string, std::string>> first, second;
        engine::ReadJson(a, first);
        engine::ReadJson(b, second);
        // The sums are dropped because they would differ whenever the skipped play time does.
        first.Remove("CheckSum");
        second.Remove("CheckSum");
        for (const auto& [module, keys] : first) {
            for (const auto& [key, text] : keys) {
                if (key == "OnLineGiftInfo") continue; // differs, because it counts the seconds of play
                const auto plain = [](const std::string& times) { return engine::Replace(times, "+00:00", ""); };
                EXPECT_EQ(plain(text), plain(second[module][key])) << module << "." << key;
            }
        }
        // The loop walks the modules of `first`; a module that exists in `second` alone shows up
        // in this count.
        EXPECT_EQ(first.Count(), second.Count());
    }
    static std::string Tip(TestGame& game) { return game.At("TipsForm.inexactEnunciation.content").Text(); }
};

}

TEST(Archive, UploadedProgressReplacesProgressOnOtherDevice)
{
    const TwoDevices devices;
    WriteSamplePlayer("content/samples/player", devices.Folder.Path + "/old");
    std::string sent;
    {
        // This scope ends the old device's game before the new one starts; `sent` outlives it.
        TestGame game(devices.Device("old"));
        The<SettingManager>().SetMusicActive(false);
        The<engine::Settings>().Set(Constant::Setting::IsTeachedSpider, true);
        devices.RequestTransfer(game, "storage");
        EXPECT_EQ(devices.Tip(game), engine::Text("text_Manualupload_success"));
        sent = The<CloudArchive>().Text();
    }
    TestGame game(devices.Device("new"));
    const std::string fresh = The<CloudArchive>().Text();
    // If both devices began with equal progress, the comparisons below would prove nothing.
    ASSERT_NE(fresh, sent);
    devices.RequestTransfer(game, "down");
    game.Press("CommonConfirmTipsForm.window.btnCancel");
    game.Run(0.3f);
    devices.ExpectEqual(The<CloudArchive>().Text(), fresh);
    EXPECT_FALSE(The<engine::Clock>().IsPaused());

    The<engine::Forms>().Close(UIFormId::SettingForm);
    devices.RequestTransfer(game, "down");
    game.Press("CommonConfirmTipsForm.window.btnConfirm");
    game.Run(1);
    devices.ExpectEqual(The<CloudArchive>().Text(), sent);
    game.Press("CommonConfirmTipsForm.window.btnConfirm"); // restarts the game
    game.Run(0.3f);
    ASSERT_TRUE(game.ToLobby());
    EXPECT_FALSE(The<SettingManager>().IsMusicActive());
    EXPECT_TRUE(The<engine::Settings>().Has(Constant::Setting::IsTeachedSpider));
    // Not set, because this tutorial has not been shown yet.
    EXPECT_FALSE(The<engine::Settings>().Has(Constant::Setting::IsTeachedMiniGun));
    EXPECT_TRUE(The<ChapterManager>().IsStagePassed(1051));
}

TEST(Archive, FailedTransfersChangeNothing)
{
    const TwoDevices devices;
    TestGame game(devices.Device("new"));
    devices.RequestTransfer(game, "storage"); // uploads are refused before stage 1-5 is won
    EXPECT_EQ(devices.Tip(game), engine::Text("text_Manualupload_fail"));
    EXPECT_FALSE(engine::ReadFile(devices.Archive));
    The<engine::Forms>().Close(UIFormId::SettingForm);
    devices.RequestTransfer(game, "down");
    EXPECT_EQ(devices.Tip(game), engine::Text("text_Manualdownload_fail"));

    // `whole` holds 7 added bills and `now` holds 1007, so a refused archive that was applied in
    // part would show in the comparison with `now`.
    The<ItemManager>().AddItem(ItemIdEnum::Bill, 7, "");
    // The edits below use the text without its sum. Otherwise the sum alone could refuse them, and
    // the checks of the values would go untested.
    const std::string whole = The<CloudArchive>().Text(), unsummed = RemoveCheckSum(whole);
    The<ItemManager>().AddItem(ItemIdEnum::Bill, 1000, "");
    const std::string now = The<CloudArchive>().Text();
    std::vector<std::string> damaged{"", "{}", "null", "[]"};
    // For 5000 characters the step is 100, which gives the lengths 1, 101, 201 and so on to 4901.
    for (size_t length = 1; length < whole.size(); length += whole.size() / 50)
        damaged.push_back(whole.substr(0, length));
    // The last edit turns `num` into a text and hands its old number to a new key `n`, so the JSON
    // stays well formed.
    for (const auto& [from, to] : {std::pair{R"("Setting.QualityLevel":"2")", R"("Setting.QualityLevel":"high")"},
                                   {R"("Setting.MusicMuted":"False")", R"("Setting.MusicMuted":"")"},
                                   {R"("Item":{"Item")", R"("Item":{"Bag")"},
                                   {R"(\"num\":)", R"(\"num\":\"many\",\"n\":)"}}) {
        damaged.push_back(engine::Replace(unsummed, from, to));
        ASSERT_NE(damaged.back(), unsummed) << from;
    }
    for (const std::string& archive : damaged) {
        std::string reason;
        EXPECT_FALSE(The<CloudArchive>().Restore(archive, reason)) << archive;
        EXPECT_FALSE(reason.empty());
    }
    EXPECT_EQ(The<CloudArchive>().Text(), now);
    std::string reason;
    for (size_t byte = 1; byte < whole.size(); byte += whole.size() / 100) {
        std::string flipped = whole;
        // `%` binds tighter than `<<`, so one of the bits 0 to 6 is flipped: byte 9 gives 9 % 7 =
        // 2, which flips the bit of value 4. The top bit stays, so ASCII remains ASCII.
        flipped[byte] ^= char(1 << byte % 7);
        // A flip may do no harm, so a restore may succeed if it yields exactly `whole`. Restore()
        // must run first, because Text() shows the state that it leaves.
        EXPECT_TRUE(!The<CloudArchive>().Restore(flipped, reason) || The<CloudArchive>().Text() == whole)
            << flipped.substr(byte < 20 ? 0 : byte - 20, 40);
    }
    EXPECT_TRUE(The<CloudArchive>().Restore(whole, reason)) << reason;
    EXPECT_EQ(The<CloudArchive>().Text(), whole);
    // Archives from older releases have no check sum.
    EXPECT_TRUE(The<CloudArchive>().Restore(RemoveCheckSum(whole), reason)) << reason;
}
