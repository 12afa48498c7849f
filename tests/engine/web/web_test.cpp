/*
 * Checks the web client against small HTTP servers that run inside the test program. Get and Post
 * return a loading at once, and the answer reaches it while the test runs frames, so results are
 * checked after Wait or a similar loop. The cases cover redirects, form encoding, limits on time
 * and size, and a process that exits while requests are still open.
 */
#include "engine/web/web.h"
#include "tests/engine/base/base_test.h"
#include "tests/engine/web/secure_server.h"

#include <httplib.h>

#include <thread>

using namespace engine;
using namespace std::string_literals;

namespace {

struct WebTest : BaseTest {
    httplib::Server Server;
    std::string Url;
    std::thread Thread;

    WebTest()
    {
        Server.set_keep_alive_max_count(1); // otherwise stopping it waits for another request
        Server.Get("/time", [](const httplib::Request&, httplib::Response& answer) {
            answer.set_header("Date", "Wed, 01 May 2024 05:00:00 GMT");
            answer.set_content("now", "text/plain");
        });
        Server.Get("/long", [](const httplib::Request&, httplib::Response& answer) {
            answer.set_content(std::string(100000, 'x'), "text/plain");
        });
        Server.Get("/slow", [](const httplib::Request&, httplib::Response&) {
            std::this_thread::sleep_for(std::chrono::milliseconds(500));
        });
        Server.Get("/there",
                   [](const httplib::Request&, httplib::Response& answer) { answer.set_redirect("/time"); });
        Server.Post("/echo", [](const httplib::Request& request, httplib::Response& answer) {
            answer.set_content(request.body, "text/plain");
        });
        // Binding happens before the thread starts, so Url already holds the port that the system
        // chose when the first request is made.
        Url = "http://127.0.0.1:" + std::to_string(Server.bind_to_any_port("127.0.0.1"));
        Thread = std::thread([this] { Server.listen_after_bind(); });
    }
    ~WebTest() override
    {
        // The order matters: listen_after_bind returns after stop, so joining first would wait
        // forever. Destroying a thread that is still joinable would end the program.
        Server.stop();
        Thread.join();
    }

    static void Wait(const Loading& loading)
    {
        // Gives up after 1000 sleeps of 5 ms, about 5 s plus the time of the frames, and reports
        // nothing itself. A request that hangs shows up in the checks after the call.
        for (int i = 0; i < 1000 && !loading.IsDone(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            Frame();
        }
    }
};

TEST_F(WebTest, AnswersArriveInALaterFrame)
{
    WebReply reply;
    Scope scope;
    scope.Run([&]() -> Routine {
        WebForm form{{"id", "7"}, {"name", "a b&ü"}};
        reply = co_await The<Web>().Post(Url + "/echo", form);
    });
    const WebLoading time = The<Web>().Get(Url + "/there"), missing = The<Web>().Get(Url + "/nothing");
    EXPECT_FALSE(time.IsDone());
    Wait(time);
    Wait(missing);
    EXPECT_EQ(time.Result().Body, "now");
    EXPECT_EQ(time.Result().Header("date"), "Wed, 01 May 2024 05:00:00 GMT");
    EXPECT_EQ(missing.Result().Status, 404);
    EXPECT_FALSE(missing.Result().IsOk());
    for (int i = 0; i < 1000 && !reply.Status; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        Frame();
    }
    // The server sends back the raw body, so this is the encoded form itself: a space becomes %20
    // and not +, & becomes %26, and ü becomes its two UTF-8 bytes C3 BC.
    EXPECT_EQ(reply.Body, "id=7&name=a%20b%26%C3%BC");
}

TEST_F(WebTest, NoRedirectFromHttpsToHttp)
{
    SecureServer secure;
    secure->Get("/plain",
                [this](const httplib::Request&, httplib::Response& answer) { answer.set_redirect(Url + "/time"); });
    // The counterpart of /plain: this redirect stays on HTTPS and must be followed, which shows
    // that /plain fails because of its target and not because redirects or the certificate are
    // refused.
    secure->Get("/secure", [](const httplib::Request&, httplib::Response& answer) { answer.set_redirect("/here"); });
    secure->Get("/here", [](const httplib::Request&, httplib::Response& answer) { answer.set_content("x", "a/b"); });
    The<Web>().Trust(secure.CertificateFile);
    const WebLoading plain = The<Web>().Get(secure.Url + "/plain"), other = The<Web>().Get(secure.Url + "/secure");
    Wait(plain);
    Wait(other);
    EXPECT_TRUE(plain.IsFailed());
    EXPECT_EQ(other.Result().Body, "x");
}

TEST_F(WebTest, FailedRequestsReportAReason)
{
    // Each limit is far below what its handler needs: 0.1 s against a sleep of 0.5 s, and 1000
    // bytes against a body of 100000.
    const WebOptions brief{.MaxSeconds = 0.1f}, small{.MaxBytes = 1000};
    for (const WebLoading& loading :
         {The<Web>().Get("http://127.0.0.1:1/"), The<Web>().Get("nonsense"), The<Web>().Get("ftp://x/"),
          The<Web>().Get(Url + "/slow", brief), The<Web>().Get(Url + "/long", small)}) {
        Wait(loading);
        EXPECT_TRUE(loading.IsFailed());
        EXPECT_EQ(loading.Result().Status, 0);
        EXPECT_FALSE(loading.Result().Error.empty());
    }
    httplib::Server silent; // accepts connections, but never answers
    const std::string port = std::to_string(silent.bind_to_any_port("127.0.0.1"));
    // The limit of an hour is out of reach, so it is the limit of 1 s without data that must end
    // these requests before Wait gives up.
    const WebOptions patient{.MaxSeconds = 3600, .MaxSilentSeconds = 1};
    const WebLoading plain = The<Web>().Get("http://127.0.0.1:" + port, patient),
                     secure = The<Web>().Get("https://127.0.0.1:" + port, patient);
    Wait(plain);
    Wait(secure);
    EXPECT_TRUE(plain.Result().IsTimedOut && secure.Result().IsTimedOut);
}

// Closing the game must not wait for a server that is silent, unreachable or still being looked up.
TEST(WebDeathTest, ExitDoesNotWaitForRequests)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // runs each exit test in a new program
    httplib::Server silent;
    const std::string port = std::to_string(silent.bind_to_any_port("127.0.0.1"));
    const auto quit = [&](int frames) {
        const WebOptions patient{.MaxSeconds = 3600};
        for (int i = 0; i < 25; ++i) {
            // Names under .invalid are reserved and never resolve. A new name in each round asks
            // for a new lookup.
            const std::string unknown = "http://server-" + std::to_string(i) + ".invalid:";
            for (const std::string& host :
                 {"http://127.0.0.1:"s, "https://127.0.0.1:"s, "http://10.255.255.1:"s, unknown})
                The<Web>().Post(host + port, {{"id", std::to_string(i)}}, patient);
        }
        // With 0 to 4 frames before the end, the requests can be interrupted at different stages.
        for (int i = 0; i < frames; ++i) {
            BaseTest::Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EndServices();
        std::exit(0);
    };
    for (int i = 0; i < 5; ++i) EXPECT_EXIT(quit(i), testing::ExitedWithCode(0), "");
}

}
