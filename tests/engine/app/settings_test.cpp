/*
 * Tests settings saved as JSON, texts by language, and configuration read from lines or bytes. The
 * fixture starts the app with a temporary folder as its data folder, so Settings writes there and
 * a restart reads the file back. The tests of texts and configuration build their input in memory.
 */
#include "engine/app/settings.h"
#include "engine/app/text_row.h"
#include "engine/app/texts.h"
#include "engine/base/files.h"
#include "tests/engine/app/run.h"

#include <filesystem>

using namespace engine;
namespace fs = std::filesystem;

struct SettingsTest : RunTest {
    TemporaryFolder Temporary;
    const std::string& Folder = Temporary.Path;
    void SetUp() override { Start({.DataFolder = Folder}); }
    // The base destructor would be too late, since the member Temporary is destroyed before it
    // runs.
    ~SettingsTest() override { App = nullptr; } // writes the settings before the folder is deleted
};

TEST_F(SettingsTest, SettingsSurviveARestart)
{
    auto* settings = &The<Settings>();
    EXPECT_EQ(settings->Get("speed", 1.5f), 1.5f);
    EXPECT_FALSE(settings->Has("speed"));
    settings->Set("speed", 2.f);
    settings->Set("muted", true);
    settings->Set("name", "ab \"c\"");
    App->Restart();
    Frames(2);
    // Fetched anew, since the old pointer need not outlive the restart.
    settings = &The<Settings>();
    EXPECT_EQ(settings->Get("speed", 1.f), 2);
    EXPECT_EQ(settings->Get("muted", false), true);
    EXPECT_EQ(settings->Get("name", ""), "ab \"c\"");
    EXPECT_EQ(settings->Get("name", 3), 3); // the saved value is not a number: returns the default

    WriteFile(Folder + "/Settings.json", "{\"speed\":");
    settings->SetFolder(Folder);
    EXPECT_FALSE(settings->Has("speed"));
    int kept = 0;
    for (const auto& file : fs::directory_iterator(Folder)) kept += file.path().filename() != "Settings.json";
    EXPECT_EQ(kept, 1); // the unreadable file was renamed, not deleted
}

// The path can lead to another folder during the run, for example when a drive is mounted there.
TEST_F(SettingsTest, NeverOverwritesSettingsOfAnotherFolder)
{
    auto& settings = The<Settings>();
    settings.Set("muted", true);
    EXPECT_TRUE(settings.Save());
    fs::remove_all(Folder);
    EXPECT_TRUE(settings.Save()); // writes the file again, although no setting has changed
    EXPECT_TRUE(fs::exists(Folder + "/Settings.json"));

    fs::remove_all(Folder);
    // Settings did not write this file, so Save must return false and leave the content as it is.
    WriteFile(Folder + "/Settings.json", "{}");
    settings.Set("muted", false);
    EXPECT_FALSE(settings.Save());
    EXPECT_EQ(ReadFile(Folder + "/Settings.json"), "{}");
}

TEST_F(SettingsTest, ReadsTextsInTheChosenLanguage)
{
    const auto pack = [](std::vector<std::pair<std::string, std::string>> texts) {
        std::string bytes;
        for (const auto& [key, text] : texts) {
            TextRow row;
            row.Key = key;
            row.English = text;
            row.ChineseSimplified = "cn";
            row.Korean = "ko";
            AppendRow(bytes, row);
        }
        return bytes;
    };
    // A bar in a text becomes a line break, so A|B is read as two lines.
    const std::string bytes = pack({{"a", "A|B"}, {"b", "{0} of {1}"}});
    struct Case {
        Language Speaks;
        const char* Text;
    };
    for (const Case& c : {Case{Language::English, "A\nB"},
                          {Language::Unspecified, "A\nB"},
                          {Language::ChineseSimplified, "cn"},
                          {Language::Korean, "ko"}}) {
        Texts texts;
        texts.SetLanguage(c.Speaks);
        texts.Read(bytes);
        EXPECT_EQ(texts.Find("a"), c.Text);
    }
    The<Texts>().Read(bytes);
    EXPECT_EQ(Text("b", 3, "x"), "3 of x");
    EXPECT_EQ(Text("nothing"), "nothing");
    Texts twice;
    // A repeated key throws, but the row read before it stays.
    EXPECT_THROW(twice.Read(pack({{"a", "first"}, {"a", "second"}})), std::exception);
    EXPECT_EQ(twice.Find("a"), "first");
    EXPECT_THROW(twice.Read(std::string_view(bytes).substr(0, bytes.size() - 1)), std::exception);
}

TEST_F(SettingsTest, ReadsConfigurationLines)
{
    Config config;
    EXPECT_TRUE(config.Read("a:1\r\n#x:y\n\nb:2.5\nc:\nd:true"));
    EXPECT_EQ(config.Int("a"), 1);
    EXPECT_EQ(config.Float("b"), 2.5f);
    EXPECT_EQ(config.Int("b"), 0);
    EXPECT_TRUE(config.Has("c") && config.Bool("d") && !config.Has("#x"));
    // In order: an empty key, two colons, no colon, and the key a, which the first Read has
    // already stored.
    for (const char* broken : {":1", "a:b:c", "plain", "a:2"}) EXPECT_FALSE(config.Read(broken)) << broken;

    using namespace std::string_literals;
    // Each key and value follows a byte with its length, so a value may contain a colon. The
    // suffix s keeps the final zero byte, the length of the empty value of f.
    EXPECT_TRUE(config.ReadBinary("\1e\3x:y\1f\0"s));
    EXPECT_EQ(config.Text("e"), "x:y");
    EXPECT_TRUE(config.Has("f"));
    // An octal escape takes at most three digits, so \0012 is the byte 1 and the character 2. The
    // inputs fail by a known key, an empty key, a missing value, and a value of length 3 with only
    // one byte.
    for (const auto& broken : {"\1a\0012"s, "\0\0012"s, "\1g"s, "\1g\3x"s}) EXPECT_FALSE(config.ReadBinary(broken));
}
