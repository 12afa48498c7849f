#include "engine/base/asset_readers.h"
#include "tests/engine/base/base_test.h"
#include "tests/pack/folder.h"

#include <atomic>
#include <thread>

using namespace engine;

namespace {

// An asset whose `Read` waits until the test sets Allowed.
struct Slow {
    static inline std::atomic<int> Begun, Allowed;
    static inline std::vector<std::string> Order; // names in the order in which loading finished
    std::thread::id ReadThread, FinishThread;

    static std::shared_ptr<Slow> Read(const std::string& name, std::string_view bytes)
    {
        ++Begun;
        while (Allowed <= 0) std::this_thread::yield();
        if (bytes == "broken") Fail("it is broken");
        auto slow = std::make_shared<Slow>();
        slow->ReadThread = std::this_thread::get_id();
        FinishOnGameThread([=] {
            slow->FinishThread = std::this_thread::get_id();
            Order.push_back(name);
        });
        return slow;
    }
};

struct AssetsTest : BaseTest {
    TestFolder Folder;

    AssetsTest()
    {
        for (const char* name : {"a", "b", "c"}) Folder.Write(name, name);
        Folder.Write("broken", "broken");
        The<Assets>().Mount(Folder.Path);
        Slow::Begun = Slow::Allowed = 0;
        Slow::Order.clear();
    }
    static void Until(const std::function<bool()>& condition)
    {
        while (!condition()) {
            Frame();
            std::this_thread::yield();
        }
    }
};

TEST_F(AssetsTest, FramesContinueWhileThreadsRead)
{
    The<AssetReaders>();
    const auto a = The<Assets>().Load<Slow>("a"), again = The<Assets>().Load<Slow>("a");
    const auto broken = The<Assets>().Load<Slow>("broken");
    Until([] { return Slow::Begun == 2; });
    Run(1);
    EXPECT_FALSE(a.IsDone() || broken.IsDone());
    Slow::Allowed = 1;
    Until([&] { return a.IsDone() && broken.IsDone(); });
    EXPECT_EQ(a.Get(), again.Get());
    EXPECT_NE(a->ReadThread, std::this_thread::get_id());
    EXPECT_EQ(a->FinishThread, std::this_thread::get_id());
    EXPECT_TRUE(broken.IsFailed());
    ASSERT_EQ(Errors.size(), 1u);
    EXPECT_EQ(Errors[0], "broken: it is broken");
    Errors.clear();
}

TEST_F(AssetsTest, LoadNowWaitsForTheThread)
{
    The<AssetReaders>();
    const auto a = The<Assets>().Load<Slow>("a");
    Until([] { return Slow::Begun == 1; });
    Slow::Allowed = 1;
    const auto now = The<Assets>().LoadNow<Slow>("a");
    EXPECT_TRUE(now && now.IsDone());
    EXPECT_EQ(now.Get(), a.Get());
    EXPECT_EQ(Slow::Begun, 1);
    const auto b = The<Assets>().Load<Slow>("b", 10), c = The<Assets>().LoadNow<Slow>("c");
    EXPECT_TRUE(c);
    Until([&] { return b.IsDone(); });
    EXPECT_EQ(Slow::Begun, 3);
}

TEST_F(AssetsTest, ServicesCanEndWhileThreadsRead)
{
    The<AssetReaders>();
    std::vector<Asset<Slow>> all;
    for (const char* name : {"a", "b", "c", "broken"}) all.push_back(The<Assets>().Load<Slow>(name));
    Until([] { return Slow::Begun > 0; });
    std::thread later([] {
        std::this_thread::yield();
        Slow::Allowed = 1;
    });
    EndServices();
    later.join();
    for (const auto& one : all) EXPECT_TRUE(one.IsFailed());
}

TEST_F(AssetsTest, WithoutThreadsTheNextFrameCompletesAllLoads)
{
    Slow::Allowed = 1;
    const auto a = The<Assets>().Load<Slow>("a", 10), b = The<Assets>().Load<Slow>("b", 90);
    EXPECT_FALSE(a.IsDone() || b.IsDone());
    Frame();
    EXPECT_TRUE(a && b);
    EXPECT_EQ(Slow::Order, (std::vector<std::string>{"b", "a"}));
    EXPECT_EQ(a->ReadThread, std::this_thread::get_id());
}

}
