/*
 * Packs small interface folders from one temporary folder into another and checks the errors, the
 * page files and the picture sheets. Each test writes its sources with TestFolder, calls Pack with
 * both paths and a list of rules, and then reads the results from the second folder. Picture
 * sheets are read back with the engine's own classes, so the tests also show that packer and
 * engine agree on the format. The icon test packs twice, first with valid tables and then with
 * damaged ones.
 */
#include "engine/draw/context.h"
#include "engine/gui/pictures.h"
#include "pack/packer.h"
#include "tests/pack/folder.h"

#include <gtest/gtest.h>

using namespace pack;

namespace {

TEST(Interface, ErrorsInAllPackagesAreReportedTogether)
{
    const TestFolder content, assets;
    content.Write("ui/Look.xml", "<look/>");
    content.Write("ui/Common.xml", "<package>\n<item name='Big' key='$key'/>\n</package>");
    content.Write("ui/Ui_A.xml",
                  "<package>\n<form name='A'>\n<Bag/>\n<text key='text_gone'/>\n<pic src='Ui_A/gone'/>\n"
                  "<text key='text_here'/><pic src='Ui_A/here'/></form></package>");
    content.Write("ui/Ui_B.xml", "<package>\n<form name='A'/>\n<form name='B'\n</package>");
    content.Write("ui/Ui_C.xml", "<package>\n<item name='Nest'><Nest/><Nest/><Nest/></item>\n<form name='C'><Nest/>"
                                 "</form></package>"); // without a limit, this package would become 3^20 items
    content.Write("ui/Ui_A/here.svg",
                  "<svg xmlns='http://www.w3.org/2000/svg' viewBox=\"0 0 64 32\"><rect width='64' "
                  "height='32' fill='#FF0000'/></svg>");
    content.Write(
        "texts/a.tsv",
        "#\tkey\tEnglish\tChineseSimplified\tChineseTraditional\tKorean\n\ttext_here\tHere\t这里\t這裡\t\n");
    std::string errors;
    // Each error ends with a line break, so an expected text that ends with one must match up to
    // the end of the message.
    for (const std::string& error : Pack(content.Path, assets.Path, Rules).Errors) errors += error + "\n";
    for (const char* expected : {"ui/Ui_A.xml:3 no template <Bag>\n", "ui/Ui_A.xml:4 no text \"text_gone\"\n",
                                 "ui/Ui_A.xml:5 no picture \"Ui_A/gone\"\n",
                                 "ui/Ui_B.xml:2 the form \"A\" already exists in another package\n", "ui/Ui_B.xml:4 ",
                                 "ui/Ui_C.xml:2 <Nest> contains itself\n"})
        EXPECT_NE(errors.find(expected), errors.npos) << expected << "is missing in\n" << errors;
    // text_here is defined, so no message may name it, although it stands beside the faulty keys
    // of the same form.
    EXPECT_EQ(errors.find("_here"), errors.npos) << errors;
}

TEST(Interface, PicturesArePutOnPagesAndSamplesAreRemoved)
{
    const TestFolder content, assets;
    content.Write("ui/Look.xml", "<look/>");
    // The attribute sample and the element of the same name only fill the page for a preview. The
    // packed page must have neither, and the item in the list must stay.
    content.Write("ui/Ui_A.xml", "<package><form name='A'><text name='t' sample='7'/><list w='9'><item/><sample "
                                 "t='1'/></list></form></package>");
    // Pictures a and c have the same drawing under two names, and b differs only in colour.
    for (const auto& [name, color] : {std::pair{"a", "#FF0000"}, {"b", "#FF00FF"}, {"c", "#FF0000"}})
        content.Write(std::string("ui/Ui_A/") + name + ".svg",
                      std::string("<svg xmlns='http://www.w3.org/2000/svg' viewBox=\"0 0 64 32\"><rect width='64' "
                                  "height='32' fill-opacity='0.5' fill='") +
                          color + "'/></svg>");
    EXPECT_TRUE(Pack(content.Path, assets.Path, Rules).Errors.empty());
    const auto files = assets.Files();
    EXPECT_EQ(files.at("Assets/GameMain/UI/Ui_A.xml"),
              "<package><form name=\"A\"><text name=\"t\"/><list w=\"9\"><item/></list></form></package>");
    EXPECT_EQ(files.at("Assets/GameMain/UI/forms.txt"), "Ui_A/A\n");

    const std::string& bytes = files.at("Assets/GameMain/UI/Ui_A.pics");
    const auto sheet = engine::gui::PictureSheet::Read("", bytes);
    ASSERT_EQ(sheet->Entries.size(), 3u);
    EXPECT_EQ(sheet->Entries[0].X, sheet->Entries[2].X) << "equal pictures share a place";
    const auto &a = sheet->Entries[0], &b = sheet->Entries[1];
    EXPECT_EQ(a.Width, 96) << "1.5 pixels per unit";
    EXPECT_EQ(a.UnitsHigh, 32);
    // The comparisons are strict, so at least one free column or row lies between the two
    // pictures.
    EXPECT_TRUE(a.X + a.Width < b.X || a.Y + a.Height < b.Y);
    const auto page = engine::Picture::Read(sheet->Pages.at(0));
    // Takes a pixel 20 to the right and 20 below the corner of a, well inside the drawing and away
    // from its edges. A pixel has four bytes.
    const uint8_t* pixel = &page.Pixels[size_t(((a.Y + 20) * page.Width + a.X + 20) * 4)];
    // Red is 255 at an opacity of 0.5, which gives about 128. Without the multiplication it would
    // still be 255.
    EXPECT_NEAR(pixel[0], 128, 2) << "colours are multiplied by alpha";
    EXPECT_NEAR(pixel[3], 128, 2);
    // A sheet cut off at any of these lengths, including 0, must be rejected with an exception and
    // not be read in part.
    for (size_t length = 0; length < bytes.size(); length += 7)
        EXPECT_THROW(engine::gui::PictureSheet::Read("", bytes.substr(0, length)), std::exception) << length;
}

TEST(Interface, RowsGetIconsFromSignsUnlessTheyHaveADrawing)
{
    const TestFolder content, assets;
    // The folder must exist first, because copy does not create missing parents of its target.
    std::filesystem::create_directories(content.Path / "ui");
    std::filesystem::copy("content/ui/signs", content.Path / "ui/signs");
    content.Write("ui/Look.xml", "<look/>");
    content.Write("ui/Icon_Bag.xml", "<package/>");
    const std::string list = "#\n\tIcon_Bag\ticon_item_{Item}\ttile\tItemQuality_2\tby ItemType\n"
                             "\tcolour\tgreen\t#6FB955\t#356B2D\n\tcolour\tItemQuality_2\tgreen\n"
                             "\tnone\tItemType_6\n\tnone\tItemType_7\n";
    content.Write("ui/icons.tsv", list);
    content.Write("ui/Icon_Bag/icon_item_1002.svg",
                  "<svg xmlns='http://www.w3.org/2000/svg' viewBox=\"0 0 32 32\"><rect width='9' height='9'/></svg>");
    std::ostringstream table;
    table << std::ifstream("content/tables/Item.tsv").rdbuf();
    std::string rows = table.str();
    content.Write("tables/Item.tsv", rows);
    // Keeps the rules of the folder ui alone, so that the changed Item.tsv is not packed as a
    // table itself.
    const std::vector<Rule> rules = [] {
        std::vector<Rule> some;
        for (const Rule& rule : Rules) {
            if (rule.Folder == std::string_view("ui")) some.push_back(rule);
        }
        return some;
    }();
    EXPECT_TRUE(Pack(content.Path, assets.Path, rules).Errors.empty());
    const auto sheet = engine::gui::PictureSheet::Read("", assets.Read("Assets/GameMain/UI/Icon_Bag.pics"));
    std::map<std::string, float> wide;
    for (const auto& entry : sheet->Entries) wide[entry.Name] = entry.UnitsWide;
    EXPECT_GT(wide.size(), 30u);
    // A name that is missing from the sheet would give 0 here, so these lines also check that both
    // icons exist.
    EXPECT_EQ(wide["icon_item_1001"], 96);
    EXPECT_EQ(wide["icon_item_1002"], 32) << "drawn by hand";

    // The text "\t1001\t" has 6 characters, so remark is the start of the cell after the id, and
    // itemType the start of the one after that.
    const size_t remark = rows.find("\t1001\t") + 6, itemType = rows.find('\t', remark) + 1;
    // Makes sure that the cell holds the single digit 1 before it is replaced; with other columns
    // or values the change would hit something else.
    ASSERT_EQ(rows.substr(itemType, 2), "1\t");
    rows.replace(itemType, 1, "99");
    // Removes the tab behind the remark of row 1004, which joins two cells. The position is
    // searched anew, because the longer 99 has moved the text behind it.
    rows.erase(rows.find('\t', rows.find("\t1004\t") + 6), 1); // row 1004 has a cell too few
    content.Write("tables/Item.tsv", rows);
    content.Write("ui/Icon_Prop.xml", "<package/>");
    // The sign and the colour are fixed here, not taken from the row, so items 1001 and 1002 get
    // equal icons, which is an error.
    content.Write("ui/icons.tsv", list + "\tIcon_Prop\t{Item}\ttile\tgreen\tItemType_1\n");
    std::string errors;
    for (const std::string& error : Pack(content.Path, assets.Path, rules).Errors) errors += error + "\n";
    for (const char* expected : {"ui/icons.tsv:2 there is no ui/signs/ItemType_99.svg\n",
                                 "ui/Icon_Prop.xml 1001 and 1002 have the same picture\n"})
        EXPECT_NE(errors.find(expected), errors.npos) << expected << "is missing in\n" << errors;
    // A row that cannot be read must be left out. Read with default values, it would ask for the
    // sign of type 0.
    EXPECT_EQ(errors.find("ItemType_0"), errors.npos) << "icon of the broken row 1004 in\n" << errors;
}

}
