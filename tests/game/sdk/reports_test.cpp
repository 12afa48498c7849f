/*
 * Runs games against a local HTTP server and checks what they report, how they go on after bad or
 * absent answers, and that waiting reports do not hold up the exit. The fake server writes its
 * port into a build config and hands out options that include it, so it must exist before the game
 * and outlive it. Its handler appends to a list on server threads, while the test thread runs game
 * frames and polls copies of that list. The last test uses a bare socket and child processes
 * instead.
 */
#include "engine/base/files.h"
#include "game/core/asset_names.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/version.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/mall/mall_module.h"
#include "game/sdk/report_server.h"
#include "game/sdk/reports.h"
#include "tests/test_game.h"

#include <httplib.h>

#include <arpa/inet.h>
#include <mutex>
#include <sys/socket.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace game;
using engine::The;

namespace {

// Receives the game's reports like the publisher's server. Decodes each value twice.
struct FakeReportServer {
    struct Report {
        std::string Name;
        std::map<std::string, std::string> Fields;
    };
    httplib::Server Server;
    // Called on a server thread for each request, so a test sets it before it starts a game.
    std::function<std::string()> Answer = [] { return R"({"code":0,"msg":"","data":"u-77"})"; };
    engine::TemporaryFolder Content;

    FakeReportServer()
    {
        Server.set_keep_alive_max_count(1);
        Server.Post("/api/kestrine/(.*)", [this](const httplib::Request& request, httplib::Response& response) {
            Report report{request.matches[1], {}};
            // httplib has decoded the parameters once, so "%2520" is "%20" here and becomes a
            // space. The `false` keeps a plus sign as it is.
            for (const auto& [name, value] : request.params)
                report.Fields[name] = httplib::detail::decode_url(value, false);
            // Runs before the lock is taken, so an Answer that waits does not block Received() on
            // the test thread. The report is stored afterwards, so a request counts as received
            // once its answer is ready.
            const std::string answer = Answer();
            const std::lock_guard lock(m_Lock);
            m_Received.push_back(std::move(report));
            response.set_content(answer, "application/json");
        });
        // Binding comes first, because the config below needs the port that the system picked.
        const int port = Server.bind_to_any_port("127.0.0.1");
        m_Thread = std::thread([this] { Server.listen_after_bind(); });
        engine::WriteFile(
            Content.Path + "/" + AssetUtility::GetConfigAsset("build"),
            Format(R"({"APIUrl":"http://127.0.0.1:{0}","Platform":"国内_安卓","Company":"Mirebank"})", port));
    }
    ~FakeReportServer()
    {
        // Makes listen_after_bind() return; without it join() would not come back.
        Server.stop();
        m_Thread.join();
    }
    TestGameOptions Game(const std::string& saves = "") const
    {
        return {.DataFolder = saves, .Content = {"build/assets", Content.Path}};
    }
    std::vector<Report> Received()
    {
        // Copies under the lock, so that a caller can walk the list while the server adds to it.
        const std::lock_guard lock(m_Lock);
        return m_Received;
    }
    // Waits until `count` reports with this name have arrived and returns the newest.
    std::map<std::string, std::string> WaitFor(TestGame& game, const std::string& name, size_t count = 1)
    {
        // Gives up after 2000 rounds: at least 10 seconds of real time for the server's threads
        // and about 33 seconds of game time.
        for (int i = 0; i < 2000; ++i) {
            std::vector<Report> named = Received();
            std::erase_if(named, [&](const Report& report) { return report.Name != name; });
            if (named.size() >= count) return named.back().Fields;
            game.Run(1 / 60.f);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        ADD_FAILURE() << "no " << name;
        return {};
    }

private:
    std::mutex m_Lock;
    std::vector<Report> m_Received;
    std::thread m_Thread;
};

using Fields = std::map<std::string, std::string>;

}

TEST(Reports, ServerReceivesReportsOfASession)
{
    FakeReportServer reportServer;
    const engine::TemporaryFolder saves;
    {
        TestGame game(reportServer.Game(saves.Path));
        Fields first = reportServer.WaitFor(game, "register");
        EXPECT_EQ(first["idfa"].size(), 32u);
        // These values depend on the machine. Erasing them leaves a map that can be compared
        // whole, and the result 1 proves that each was sent.
        for (const char* ofThisMachine : {"idfa", "ip", "region", "lan"}) EXPECT_EQ(first.erase(ofThisMachine), 1u);
        EXPECT_EQ(first, (Fields{{"channel", "国内_安卓"},
                                 {"company", "Mirebank"},
                                 {"system", ""},
                                 {"version", std::string(GameVersion)},
                                 {"istest", "1"}}));
        // The uid is the `data` from the answer to "register".
        EXPECT_EQ(reportServer.WaitFor(game, "userstatus"), (Fields{{"uid", "u-77"},
                                                                    {"total_days", "0"},
                                                                    {"gold", "100"},
                                                                    {"bill", "0"},
                                                                    {"channel", "国内_安卓"},
                                                                    {"version", std::string(GameVersion)},
                                                                    {"mission_maxid", "1011"}}));

        game.Press("MenuForm.main.beginBattle");
        game.Run(0.5f);
        game.Press("MenuReadyBattleForm.BottomPanel.BattleBtn");
        game.RunTo<ProcedureBattle>();
        Fields battle = reportServer.WaitFor(game, "startplay");
        EXPECT_EQ(battle["mission_mode"] + " " + battle["mission_id"], "1 1011");
        EXPECT_TRUE(battle["data"].starts_with("角色数据=>[(角色1:")) << battle["data"];
        game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr; }, 300);
        battle = reportServer.WaitFor(game, "endplay");
        EXPECT_EQ(battle["result"] + battle["reason"], "挑战成功完成");
        EXPECT_TRUE(battle["reward_data"].starts_with("获得奖励=>")) << battle["reward_data"];
        EXPECT_TRUE(battle["duration"].starts_with("0:")) << battle["duration"];
        game.Run(2); // the button appears after the rewards
        game.Press("FinishForm.ContinueBtn");
        ASSERT_TRUE(game.ToLobby());

        The<ItemManager>().AddItem(ItemIdEnum::ROLE_EXP, 5000, "测试");
        The<NewRoleManager>().RoleLevelUpOnce(1001);
        Fields growth = reportServer.WaitFor(game, "upgrade");
        EXPECT_EQ(growth["upgrade_type"] + growth["upgrade_item"] + " " + growth["aflev"] + " " + growth["desid"],
                  "角色1 2 1001");
        EXPECT_TRUE(growth["upgrade_item_data"].ends_with(";道具ID：2001,ROLE_EXP,20;"))
            << growth["upgrade_item_data"];

        VORechargeInfo diamonds;
        diamonds.Id = 1001;
        diamonds.Price = "￥0.99";
        // The payment is cancelled, because this game has no window.
        PayForGoods(diamonds, {"商城", "充值", "钻石"}, [](bool) {});
        // The payment leads to two purchase reports, and the newest carries the result.
        EXPECT_EQ(reportServer.WaitFor(game, "purchase", 2), (Fields{{"type", "2"},
                                                                     {"uid", "u-77"},
                                                                     {"pur_type", "钻石充值"},
                                                                     {"pur_position", "商城"},
                                                                     {"pur_name", "道具ID:1002"},
                                                                     {"pur_grade", "￥0.99"},
                                                                     {"goods_left", "100"},
                                                                     {"result", "购买失败"}}));
        const auto isClick = [](const FakeReportServer::Report& report) { return report.Name == "click"; };
        const auto received = reportServer.Received();
        // The buttons pressed above may have sent clicks, so the next one is awaited relative to
        // their number.
        const size_t clicks = size_t(std::count_if(received.begin(), received.end(), isClick));
        // A click at position 0 must not be sent. If it were, it could arrive as number `clicks +
        // 1` and be compared in place of the next one.
        Fire(ClickReport{0, "never counted", 1});
        // The name holds characters with a meaning in URLs and a part that already looks encoded,
        // so it arrives intact only if it is encoded as often as the server decodes it.
        Fire(ClickReport{77, "a b&c=ü%20", 1});
        EXPECT_EQ(reportServer.WaitFor(game, "click", clicks + 1),
                  (Fields{{"uid", "u-77"}, {"position", "77"}, {"name", "a b&c=ü%20"}, {"result", "1"}}));
    }
    TestGame again(reportServer.Game(saves.Path)); // second start: the player is already registered
    // The list still holds the first session's report, so the second one belongs to this start.
    reportServer.WaitFor(again, "userstatus", 2);
    int registrations = 0;
    for (const auto& report : reportServer.Received()) registrations += report.Name == "register";
    EXPECT_EQ(registrations, 1);
}

// After an invalid response or no response, the game continues and registers again at its next start.
TEST(Reports, InvalidServerDoesNotBlockGame)
{
    for (const std::string answer : {"", "{", "[7]", R"({"code":0,"msg":"","data":""})", R"({"code":1,"msg":"no"})",
                                     R"({"data":"a user\nwith two lines"})"}) {
        // A new server for each answer, so that no report of the previous game satisfies
        // WaitFor().
        FakeReportServer reportServer;
        reportServer.Answer = [&] { return answer; };
        TestGame game(reportServer.Game());
        reportServer.WaitFor(game, "register");
        Fire(ClickReport{1, "", 1});
        reportServer.WaitFor(game, "click"); // an invalid answer to "register" does not stop other reports
        EXPECT_EQ(The<PlayerManager>().GetAPIUserId(), "") << answer;
    }

    FakeReportServer reportServer;
    // Read by a server thread while the test thread changes it, hence atomic.
    std::atomic<bool> isSilent = true;
    reportServer.Answer = [&] {
        while (isSilent) std::this_thread::sleep_for(std::chrono::milliseconds(5));
        return std::string();
    };
    TestGame game(reportServer.Game());
    for (int i = 1; i <= 150; ++i) Fire(ClickReport{i, "", 1});
    game.Run(2);
    // EXPECT and not ASSERT: an early return would leave the handler waiting in its loop while the
    // server is being stopped.
    EXPECT_TRUE(IsLobbyOpen());
    isSilent = false;
    reportServer.WaitFor(game, "click", ReportServer::MaxWaiting);
    // The registration, which was already being sent, and the newest 100 of the 150 clicks have arrived.
    const auto received = reportServer.Received();
    EXPECT_EQ(received.size(), ReportServer::MaxWaiting + 1);
    // Entry 0 is the registration, so entry 1 is the oldest click that was kept: 150 - 100 + 1 =
    // 51.
    EXPECT_EQ(received[1].Fields.at("position"), "51");
}

// The server accepts the connection but never answers. The game must exit at once, even with the maximum of waiting
// reports.
TEST(Reports, SilentServerDoesNotDelayExit)
{
    // Nothing calls accept() on this socket. The system completes connections into the backlog by
    // itself, so a client connects, sends its request and then waits for an answer.
    const int silent = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    ASSERT_EQ(bind(silent, reinterpret_cast<sockaddr*>(&address), size) | listen(silent, 100), 0);
    // The address named port 0, so the system chose one; this reads it back for the config.
    getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size);
    const engine::TemporaryFolder content;
    engine::WriteFile(content.Path + "/" + AssetUtility::GetConfigAsset("build"),
                      Format(R"({"APIUrl":"http://127.0.0.1:{0}"})", int(ntohs(address.sin_port))));
    for (int i = 0; i < 3; ++i) {
        // Each game runs in a child process, so that the parent can see whether it ended by itself
        // or by a signal.
        const pid_t child = fork();
        if (child == 0) {
            {
                TestGame game({.Content = {"build/assets", content.Path}});
                for (int click = 1; click <= 150; ++click) Fire(ClickReport{click, "", 1});
                game.Run(0.1f);
                alarm(8); // a request may last ten seconds; waiting for it would end the process with a signal
            }
            // Replaces the alarm of 8 seconds, which covered the destructor of `game`.
            alarm(60); // more time for the process to exit, because the leak check can be slow
            // Without this the child would go on with the parent's loop and the remaining tests.
            std::exit(0);
        }
        int state = -1;
        waitpid(child, &state, 0);
        // A game that hangs is ended by SIGALRM, and WIFEXITED is then false.
        EXPECT_TRUE(WIFEXITED(state) && WEXITSTATUS(state) == 0) << state;
    }
    close(silent);
}
