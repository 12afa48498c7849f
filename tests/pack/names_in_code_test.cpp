/*
 * Tests the check that compares names in the game's code with the packed content in build/assets,
 * which must exist before. It must find nothing in the real code, and exactly the wrong names in
 * two small files that mix them with valid ones.
 */
#include "pack/names_in_code.h"
#include "tests/pack/folder.h"

#include <gtest/gtest.h>

using Texts = std::vector<std::string>;

TEST(CodeNames, AllExistInTheContent) { EXPECT_EQ(pack::CheckNamesInCode("src/game", "build/assets"), Texts{}); }

TEST(CodeNames, MissingNamesAreReportedWithFileAndLine)
{
    TestFolder code;
    code.Write("one.cpp", "Text(\"text_pause_title\");\nText(\"text_pause_tilte\"); Text(\"text_name_role_{0}\");\n"
                          "Text(\"text_nobody_\");\n");
    code.Write("two.cpp",
               "PlayUISound(10001, 2);\nPlayUISound(\n    99999);\nAddGameEffect(isBig ? 10017 : 10918, 2500.f);\n"
               "SetSound(m_Volume1234);\nconstexpr GameSoundId Bang = 10035;\nconstexpr GameSoundId Gone = 99998;\n"
               "constexpr ResidueId Fire = 1001;\nconstexpr ResidueId Fog = 99997;\n");
    const std::string folder = code.Path.generic_string();
    EXPECT_EQ(pack::CheckNamesInCode(code.Path, "build/assets"),
              (Texts{folder + "/one.cpp:2 text_pause_tilte: there is no such text",
                     folder + "/one.cpp:3 text_nobody_: there is no such text",
                     folder + "/two.cpp:7 99998: there is no such row in GameSound",
                     folder + "/two.cpp:9 99997: there is no such row in Residue",
                     folder + "/two.cpp:3 99999: there is no such row in UISound",
                     folder + "/two.cpp:4 10918: there is no such row in GameEffect"}));
}
