#include "engine/app/updates.h"

#include "engine/base/assets.h"
#include "engine/base/files.h"
#include "engine/web/web.h"
#include "tests/engine/app/run.h"
#include "tests/engine/web/secure_server.h"

#include <atomic>
#include <map>

using namespace engine;
namespace fs = std::filesystem;

namespace {

const std::string A = "Assets/GameMain/a.txt", B = "Assets/GameMain/b.txt", C = "Assets/GameMain/c.txt";

struct UpdatesTest : RunTest {
    std::string Folder = (fs::temp_directory_path() / ("updates-" + std::to_string(getpid()))).string();
    SecureServer Server;
    std::map<std::string, std::string> Served;
    Updates::List List;
    int Length = 0, Hash = 0, ZipLength = 0, ZipHash = 0;

    void SetUp() override
    {
        WriteFile(Folder + "/packed/" + A, "a as delivered");
        WriteFile(Folder + "/packed/" + B, "b as delivered");
        Server->Get(".*", [this](const httplib::Request& request, httplib::Response& answer) {
            const auto file = Served.find(request.path.substr(1));
            if (file == Served.end())
                answer.status = 404;
            else
                answer.set_content(file->second, "application/octet-stream");
        });
        Restart();
    }
    ~UpdatesTest() override { fs::remove_all(Folder); }

    void Restart(const std::string& release = "") // with the same data folder
    {
        App = nullptr;
        Start({.Release = release, .DataFolder = Folder + "/player", .Content = {Folder + "/packed"}});
        The<Web>().Trust(Server.CertificateFile);
        The<Updates>().SetAddress(Server.Url);
    }
    void Publish(int version, const std::map<std::string, std::string>& files)
    {
        List = {version, {}};
        for (const auto& [name, text] : files) {
            const std::string zipped = Updates::Zip(text);
            List.Files.push_back(
                {name, int(text.size()), Updates::HashOf(text), int(zipped.size()), Updates::HashOf(zipped)});
            Served[name + ".z"] = zipped;
        }
        const std::string text = WriteJson(List), zipped = Updates::Zip(text);
        Length = int(text.size());
        Hash = Updates::HashOf(text);
        ZipLength = int(zipped.size());
        ZipHash = Updates::HashOf(zipped);
        Served["List.z"] = zipped;
    }
    Loading Wait(const Loading& loading)
    {
        for (int i = 0; i < 2000 && !loading.IsDone(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            App->Frame(1 / 60.f);
        }
        return loading;
    }
    int Update() // returns the number of downloaded files; −1: the update failed
    {
        auto& updates = The<Updates>();
        if (Wait(updates.FetchList(Length, Hash, ZipLength, ZipHash)).IsFailed()) return -1;
        const UpdateCheckLoading check = updates.Check();
        Wait(check);
        if (check.Result().DownloadCount == 0) return 0;
        return Wait(updates.DownloadMissing()).IsFailed() ? -1 : check.Result().DownloadCount;
    }
    static std::string Read(const std::string& name) { return The<Assets>().Bytes(name).value_or("none"); }
};

}

TEST_F(UpdatesTest, DownloadsOnlyChangedFilesAndKeepsThem)
{
    Publish(1, {{A, "a as delivered"}, {B, "b as delivered"}});
    EXPECT_EQ(Update(), 0);
    Publish(2, {{A, "a as delivered"}, {B, "b, better"}, {C, "c, new"}});
    EXPECT_EQ(Update(), 2);
    EXPECT_TRUE(The<Updates>().IsCurrent(2));
    EXPECT_EQ(Read(A) + "|" + Read(B) + "|" + Read(C), "a as delivered|b, better|c, new");
    Restart();
    EXPECT_TRUE(The<Updates>().IsCurrent(2));
    Publish(3, {{A, "a, better"}, {B, "b, better"}});
    EXPECT_EQ(Update(), 1);
    EXPECT_EQ(Read(A) + "|" + Read(B) + "|" + Read(C), "a, better|b, better|none");

    WriteFile(Folder + "/player/Update/Now/" + B, "b, broke"); // the file is damaged on the disk between two runs
    Restart();
    EXPECT_FALSE(The<Updates>().IsCurrent(3));
    EXPECT_EQ(Read(A), "a as delivered");
}

TEST_F(UpdatesTest, RemovesUnlistedFilesWithoutADownload)
{
    Publish(2, {{A, "a as delivered"}, {B, "b, better"}});
    EXPECT_EQ(Update(), 1);
    Publish(3, {{A, "a as delivered"}});
    EXPECT_EQ(Update(), 0);
    EXPECT_TRUE(The<Updates>().IsCurrent(3));
    EXPECT_EQ(Read(B), "b as delivered");
    Restart();
    EXPECT_TRUE(The<Updates>().IsCurrent(3)); // the update is current without another download
}

TEST_F(UpdatesTest, DisablesUpdatesThatPreventTheStart)
{
    Publish(2, {{A, "a, worse"}, {B, "b as delivered"}});
    EXPECT_EQ(Update(), 1);
    EXPECT_TRUE(The<Updates>().DisableUpdate()); // disables the update, as if the game could not start with it
    EXPECT_FALSE(The<Updates>().DisableUpdate());
    Restart();
    EXPECT_EQ(Read(A), "a as delivered");
    EXPECT_EQ(Update(), -1) << "the same again";
    Publish(3, {{A, "a, better"}, {B, "b as delivered"}});
    EXPECT_EQ(Update(), 1);
    for (int crash = 0; crash < 2; ++crash) {
        EXPECT_EQ(Read(A), "a, better");
        Restart();
    }
    EXPECT_EQ(Read(A), "a as delivered");

    Publish(6, {{A, "a, slow"}, {B, "b as delivered"}});
    EXPECT_EQ(Update(), 1);
    for (const bool isCrash : {false, false, false, true, false}) { // the update survives normal exits and one crash
        if (!isCrash) {
            App->Quit();
            Frames(1);
        }
        Restart();
        EXPECT_EQ(Read(A), "a, slow");
    }
    Restart();
    EXPECT_EQ(Read(A), "a as delivered");

    Publish(4, {{A, "a, good"}, {B, "b as delivered"}});
    EXPECT_EQ(Update(), 1);
    The<Updates>().ConfirmUpdate();
    for (int start = 0; start < 3; ++start) Restart();
    EXPECT_EQ(Read(A), "a, good");
    Restart("2.0"); // a newer game was installed
    EXPECT_EQ(Read(A), "a as delivered");
    Publish(5, {{A, "a as delivered"}, {B, "b, new"}});
    EXPECT_EQ(Update(), 1);
    EXPECT_EQ(Read(A) + "|" + Read(B), "a as delivered|b, new");
}

TEST_F(UpdatesTest, RejectsIncompleteAndDamagedUpdates)
{
    Publish(2, {{A, "a, better"}, {B, "b, better"}});
    const auto whole = Served;
    Served.erase(B + ".z"); // the download of this file fails
    EXPECT_EQ(Update(), -1);
    EXPECT_EQ(Read(A), "a as delivered");
    Served = whole;
    Served[B + ".z"] = Updates::Zip("b, worse!"); // the server sends wrong content
    EXPECT_EQ(Update(), -1);
    Served = whole;
    Served["List.z"][5] ^= 1;
    EXPECT_EQ(Update(), -1);
    for (const char* name : {"../x", "Assets/../../x", "/etc/x", "Assets//x", "x"}) {
        Publish(2, {{name, "x"}});
        EXPECT_EQ(Update(), -1) << name;
    }
    EXPECT_THROW(The<Updates>().SetAddress("http://127.0.0.1/"), std::exception);
    EXPECT_FALSE(The<Updates>().IsCurrent(2));
    EXPECT_EQ(Read(A) + "|" + Read(B), "a as delivered|b as delivered");
}
