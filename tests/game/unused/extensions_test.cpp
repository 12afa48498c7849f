/*
 * Compares helpers for vectors, colours, texts, times, packets, tables and sprite sheets with
 * results worked out beforehand. The tests of plain functions and packet headers need no game. The
 * other two start a TestGame and let its time run, because letters and sheets appear over several
 * frames. A Scope holds what they start or subscribe to, and ending it stops that work.
 */
#include "engine/app/tables.h"
#include "engine/gui/gui.h"
#include "engine/gui/pictures.h"
#include "engine/gui/widget.h"
#include "game/core/asset_names.h"
#include "game/core/common_utility.h"
#include "game/core/text_utility.h"
#include "game/core/time_stamp.h"
#include "game/data/rows/unread.h"
#include "game/unused/custom_extension.h"
#include "game/unused/families.h"
#include "game/unused/packets.h"
#include "game/unused/resource_extension.h"
#include "game/unused/service_utility.h"
#include "game/unused/sprite_atlas.h"
#include "tests/test_game.h"

#include <numeric>

// Tests for code that no feature uses yet.
using namespace game;
using engine::The;

TEST(Extensions, VectorsAndTexts)
{
    using namespace CustomExtension;
    // An angle as small as 0.05 degrees counts as no turn at all.
    EXPECT_EQ(Rotate({1, 0, 0}, engine::Up, 0.05f), (Vec3{1, 0, 0}));
    EXPECT_NEAR(Distance(Rotate({1, 0, 0}, engine::Up, 90), {0, 0, -1}), 0, 1e-5f);
    // Turns the opposite way to Rotate: +X ends at +Z instead of -Z. The height of 5 is kept.
    EXPECT_NEAR(Distance(RotateWithTarget({1, 5, 0}, {}, 90), {0, 5, 1}), 0, 1e-5f);
    // A text that is no colour gives a fully transparent one and doesn't throw.
    EXPECT_EQ(GetColorFromHex("what").A, 0);
    // In the short form each digit is doubled: F, A, 0, 8 become FF, AA, 00, 88.
    EXPECT_EQ(GetColorFromHex("#FA08"), GetColorFromHex("#FFAA0088"));
    EXPECT_EQ(GetColorFromHex("orange"), GetColorFromHex("#FFA500"));
    EXPECT_NEAR(CommonUtility::AngleSigned({0, 3, 1}, {1, 0, 0}, engine::Up), 90, 1e-3f); // heights are ignored
    EXPECT_THROW(ToEnum<BattleModeEnum>("chapter"), std::exception);
    std::vector<int> list{1, 2, 3, 4};
    // ListRandom has to return the list itself, not a copy, or begin and end would belong to
    // different vectors. The sum 1 + 2 + 3 + 4 = 10 shows that shuffling loses no number.
    EXPECT_EQ(std::accumulate(list.begin(), CommonUtility::ListRandom(list).end(), 0), 10);
    Vec3 path[4];
    CommonUtility::GetBezier2Path(path, {}, {1, 0, 0}, {2, 0, 0});
    // The control points lie evenly on a line, so X is 2t. The sum 0.5 + 2 fits samples from t =
    // 1/4 to t = 1, which leave out the start and include the end.
    EXPECT_FLOAT_EQ(path[0].X + path[3].X, 2.5f);

    EXPECT_EQ(TextUtility::String2Vector3("(1, 2.5,-3)"), (Vec3{1, 2.5f, -3}));
    EXPECT_THROW(TextUtility::String2Vector3("(1,2)"), std::exception);
    EXPECT_EQ(TextUtility::GetSpriteIconString("42"), "<sprite name=\"icon_sz_4\"><sprite name=\"icon_sz_2\">");
    EXPECT_EQ(GetXorText(GetXorText("Cinderhold")), "Cinderhold");

    using Times = TimeStampComponent;
    const DateTime may = Times::TimeStampConvertUtcDateTimeOffset(1714539600);
    EXPECT_EQ(may.Text(), "2024-05-01T05:00:00Z");
    // Moving to the local zone changes how the time reads but not the moment, so the stamp comes
    // back in whatever zone the test runs.
    EXPECT_EQ(Times::DateTimeOffsetConvertTimeStamp(Times::UtcTimeOffsetConvertLocalZoneTimeOffset(may)), 1714539600);
    EXPECT_EQ(Times::GetTimeStampFromToday(1) - Times::GetTimeStampFromToday(0), 86400);

    engine::GameTimer timer;
    timer.IntervalTime = 2;
    timer.Times = 3;
    timer.TotalTime = 6;
    ChangeTotalTime(timer, 5);
    EXPECT_EQ(timer.Times, 5);
}

TEST(Extensions, TextAppearsFromRandomLetters)
{
    using namespace CustomExtension;
    TestGame game;
    engine::Widget& text = The<engine::Gui>().Make("Start/LoadingForm").At("content");
    engine::Scope writing;
    const auto write = [&](bool isRich, ScrambleMode mode) {
        DOText(writing, text, "[b]Ab 9[/b]c", 1, true, isRich, mode, "#");
        return text.Text();
    };
    // Tags and spaces stay as they are from the start; only the letters and digits are covered.
    EXPECT_EQ(write(true, ScrambleMode::Custom), "[b]## #[/b]#");
    game.Run(0.5f);
    // Halfway through the second "A" and "b" are final, while "9" and "c" are still covered.
    EXPECT_EQ(text.Text(), "[b]Ab #[/b]#");
    game.Run(0.6f);
    // 0.5 + 0.6 seconds is past the duration of 1, so the text is complete.
    EXPECT_EQ(text.Text(), "[b]Ab 9[/b]c");
    // The last character is still the cover for "c", and in this mode it must be a digit.
    EXPECT_TRUE(std::isdigit(write(true, ScrambleMode::Numerals).back()));
    writing.End();
    EXPECT_EQ(write(false, ScrambleMode::None), "<b>Ab 9</b>c") << "tags are shown as text";
}

TEST(Extensions, PacketsBeginWithTheirHeader)
{
    const auto read = PacketHeader::Read(PacketType::ServerToClient, PacketHeader{{}, 2, 300}.Write());
    ASSERT_TRUE(read);
    // Checks two fields in one number: 2 * 1000 + 300.
    EXPECT_EQ(read->Id * 1000 + read->PacketLength, 2300);
    EXPECT_TRUE(read->IsValid() && CSHeartBeat.IsValid());
    EXPECT_FALSE(PacketHeader::Read(PacketType::ServerToClient, "abc"));
    // Each of these breaks one rule: the type is undefined, the id is 0, or the length is
    // negative.
    for (const PacketHeader& bad : {PacketHeader{PacketType::Undefined, 1, 0},
                                    {PacketType::ClientToServer, 0, 0},
                                    {PacketType::ClientToServer, 1, -1}})
        EXPECT_FALSE(bad.IsValid());
}

TEST(Extensions, TableFamiliesAndPictureSheets)
{
    TestGame game;
    EXPECT_EQ(engine::Rows<DREquipStar>().Get(2).EquipStarCostSecond, (Ints{1001, 10}));
    for (const size_t rows : {engine::Rows<DRRoleBuffValue>().All().size(),
                              engine::Rows<DRNewWeaponSkill>().All().size(), engine::Rows<DREquipBase>().All().size(),
                              engine::Rows<DREquipLevel>().All().size(), engine::Rows<DRNewRedTag>().All().size()})
        EXPECT_GE(rows, 2u);

    const DROffLineReward& reward = *engine::Rows<DROffLineReward>().All().front();
    // Get takes the number of a member, counted from 1, and GetAt its position, counted from 0.
    // The family has two members, so 3 and 2 are the first values past its end.
    EXPECT_EQ(HangupbonusFamily.Get(reward, 2), HangupbonusFamily.GetAt(reward, 1));
    EXPECT_THROW(HangupbonusFamily.Get(reward, 3), std::exception);
    EXPECT_THROW(HangupbonusFamily.GetAt(reward, 2), std::exception);

    auto& atlas = The<SpriteAtlasComponent>();
    engine::Scope events;
    std::string prefabs;
    const auto there = [&](const engine::Template&) { prefabs += "+"; };
    const auto missing = [&](const std::string&) { prefabs += "-"; };
    LoadPrefab(events, AssetUtility::GetEffectAsset(Constant::UiEffectPath::RedTag), there, missing);
    LoadPrefab(events, AssetUtility::GetEffectAsset("UI/Nothing"), there, missing);
    LoadEffectPrefab(events, 10201, there, missing);
    LoadEffectPrefab(events, 0, there, missing);
    int loaded = 0, failed = 0;
    events.On<SpriteAtlasLoadSuccessEventArgs>([&] { ++loaded; });
    events.On<SpriteAtlasLoadFailureEventArgs>([&] { ++failed; });
    EXPECT_EQ(atlas.GetSprite("IconAtlas", "star"), "");
    atlas.LoadCommonSpriteAtlas("IconAtlas");
    atlas.LoadLocalizationSpriteAtlas("IconAtlas");
    atlas.LoadCommonSpriteAtlas("Nothing");
    game.Run(0.2f);
    // Two sheets loaded and one failed: 2 * 10 + 1.
    EXPECT_EQ(loaded * 10 + failed, 21);
    // Loads may finish in any order, so the marks are sorted before comparing. '+' sorts before
    // '-'.
    std::sort(prefabs.begin(), prefabs.end());
    // Four requests leave three marks: one of them calls neither handler.
    EXPECT_EQ(prefabs, "++-");
    EXPECT_EQ(atlas.GetSprite("IconAtlas", "star"), "IconAtlas/star"); // uses the first loaded sheet with this name
    game.TakeError("Nothing");
    // The handlers refer to prefabs, loaded and failed, which are declared after the scope and so
    // destroyed before it. Ending it here drops the handlers first.
    events.End();
}
