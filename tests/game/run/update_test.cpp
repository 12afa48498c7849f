/*
 * Starts the game against a local update server and checks which downloads it accepts. The lambda
 * publish fills the map that the server answers from; start runs one game to the lobby and returns
 * the text of the file that the update should bring. The result depends on the published data and
 * on whether the game's content is packed or loose.
 */
#include "engine/app/updates.h"
#include "engine/base/assets.h"
#include "engine/base/files.h"
#include "engine/web/web.h"
#include "game/core/version.h"
#include "tests/engine/web/secure_server.h"
#include "tests/test_game.h"

#include <atomic>
#include <map>

using engine::The;
using engine::Updates;

// The game starts after any response of the update server, and uses only complete updates.
TEST(Start, ReachesTheLobbyWithAnyUpdateServer)
{
    const engine::TemporaryFolder temporary;
    const std::string& folder = temporary.Path;
    const std::string name = "Assets/GameMain/Configs/news.txt", text = "new";
    SecureServer server;
    std::map<std::string, std::string> served;
    std::atomic<int> requests = 0;
    // The handler runs on a thread of the server, so the counter is atomic. The map has no lock
    // and is changed only between two calls of start, when no game is running.
    server->Get(".*", [&](const httplib::Request& request, httplib::Response& response) {
        ++requests;
        const auto file = served.find(request.path);
        if (file == served.end())
            response.status = 404;
        else
            response.set_content(file->second, "application/octet-stream");
    });
    const std::string content = folder + "/cinderhold.pack"; // packed, because the game never updates loose files
    engine::Assets loose;
    loose.Mount("build/assets");
    engine::PackFile::Write(content, "build/assets", loose.List("Assets"));
    const auto config = engine::ReadFile("build/assets/Assets/GameMain/Configs/game.txt");
    ASSERT_TRUE(config);
    engine::WriteFile(folder + "/Assets/GameMain/Configs/game.txt",
                      engine::Replace(*config, "\"CHECK_VERSION_URL\":\"\"",
                                      "\"CHECK_VERSION_URL\":\"" + server.Url + "/version\""));

    const auto publish = [&](const std::string& file, bool hasFile, bool isHashCorrect) {
        const std::string zipped = Updates::Zip(text),
                          base =
                              "/files/" + engine::Replace(std::string(game::GameVersion), ".", "_") + "_7/Android/";
        // Adds 1 to the hash of the plain text if it should be wrong. Size and hash of the zipped
        // file stay right, so only a check after unzipping can find the difference.
        const Updates::List list{7,
                                 {{file, int(text.size()), Updates::HashOf(text) + !isHashCorrect, int(zipped.size()),
                                   Updates::HashOf(zipped)}}};
        const std::string listed = engine::WriteJson(list), listZip = Updates::Zip(listed);
        // The assignment drops everything that an earlier case has published. Without hasFile, the
        // list names a file that the server answers with 404.
        served = {{base + "List.z", listZip}};
        if (hasFile) served[base + file + ".z"] = zipped;
        served["/version"] = engine::Format(
            "{\"InternalResourceVersion\":7,\"GameResourceUpdateUrl\":\"{0}/files\",\"VersionListLength\":{1},"
            "\"VersionListHashCode\":{2},\"VersionListZipLength\":{3},\"VersionListZipHashCode\":{4}}",
            server.Url, int(listed.size()), Updates::HashOf(listed), int(listZip.size()), Updates::HashOf(listZip));
    };
    const auto start = [&](const std::string& first) { // returns the text of the downloaded file; "none": no file
        requests = 0;
        TestGame game({.Content = {first, folder}, .IsToLobby = false, .Prepare = [&] {
                           The<engine::Web>().Trust(server.CertificateFile);
                       }});
        // The download needs real time, while Run advances the game by a fixed step. With the
        // sleep, 4000 rounds leave it at least 4 seconds.
        for (int i = 0; i < 4000 && !game.App->Procedures().IsIn<game::ProcedureMenu>(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            game.Run(1 / 60.f);
        }
        EXPECT_TRUE(game.ToLobby());
        return The<engine::Assets>().Bytes(name).value_or("none");
    };
    EXPECT_EQ(start(content), "none"); // the server has no files
    EXPECT_GT(requests, 0);
    publish(name, true, true);
    EXPECT_EQ(start("build/assets"), "none");
    EXPECT_EQ(requests, 0);
    EXPECT_EQ(start(content), "new");
    publish(name, false, true);
    EXPECT_EQ(start(content), "none");
    publish(name, true, false);
    EXPECT_EQ(start(content), "none");
    // The listed path climbs out of its folder before it names the same file. It must not be used,
    // although its sizes and hashes match.
    publish("Assets/../../" + name, true, true);
    EXPECT_EQ(start(content), "none");
    served["/version"] = "[what?";
    EXPECT_EQ(start(content), "none");
}
