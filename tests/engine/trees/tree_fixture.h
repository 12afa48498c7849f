#pragma once
#include "engine/trees/tasks.h"
#include "engine/trees/tree.h"
#include "engine/world/world.h"
#include "tests/engine/base/base_test.h"

#include <set>

// Contains tasks that record their calls, and functions that create and update trees.
struct TreeTest : BaseTest {
    static inline std::string Calls; // calls that the tasks have recorded since the last Tick
    static inline std::set<std::string> TrueConditions;
    static inline std::function<void(engine::Tree&, const std::string& hook)> OnTaskCall; // called by every task

    TreeTest()
    {
        Calls.clear();
        TrueConditions.clear();
        OnTaskCall = nullptr;
        auto& tasks = engine::The<engine::Tasks>();
        tasks.Add<Do, If>();
    }

    static void RecordCall(engine::Tree& tree, const std::string& what)
    {
        Calls += (Calls.empty() ? "" : " ") + what;
        if (OnTaskCall) OnTaskCall(tree, what);
    }

    // A task with a script: "a..S" is called a, runs for two ticks and succeeds in the third. Records "+a" when it
    // starts, "a" in each tick and "-a" when it ends.
    struct Do : engine::Action<engine::SceneObject> {
        std::string Script;
        void Fields(engine::Archive& a) override { a("Script", Script); }
        void OnStart() override
        {
            m_Ticks = 0;
            RecordCall(GetTree(), "+" + Script.substr(0, 1));
        }
        engine::Status OnUpdate() override
        {
            const char now = Script[std::min(++m_Ticks, Script.size() - 1)];
            RecordCall(GetTree(), Script.substr(0, 1));
            return now == '.'   ? engine::Status::Running
                   : now == 'S' ? engine::Status::Success
                                : engine::Status::Failure;
        }
        void OnEnd() override { RecordCall(GetTree(), "-" + Script.substr(0, 1)); }

    private:
        size_t m_Ticks = 0;
    };

    // A condition that is true while `TrueConditions` contains its name. Records "?x" for the name x.
    struct If : engine::Condition<engine::SceneObject> {
        std::string Condition;
        void Fields(engine::Archive& a) override { a("What", Condition); }
        bool Check() override
        {
            RecordCall(GetTree(), "?" + Condition);
            return TrueConditions.contains(Condition);
        }
    };

    static engine::Tree& StartTree(std::string_view text)
    {
        auto& tree = engine::The<engine::World>().Make("tree").Add<engine::Tree>();
        tree.Install(engine::ReadTree(text));
        tree.Start();
        return tree;
    }

    static std::string Tick()
    {
        using namespace engine;
        Calls.clear();
        The<Clock>().BeginFrame(1 / 60.f);
        while (The<Clock>().NextStep()) {
            The<World>().Step(1 / 60.f);
            The<Trees>().Step();
            The<Routines>().Step();
        }
        The<Clock>().EndSteps();
        The<World>().EndFrame();
        return Calls;
    }
};
