/*
 * Measures three costs of the interface: moving and relabelling widgets during a frame, making a
 * form, and filling a list with 500 cells. The markup is built in memory by a package source,
 * which Open installs before it makes and shows the form. Each benchmark does its work at least
 * once before the timed loop, so that first-use costs stay out of the result, and finishes with
 * EndServices.
 */
#include "engine/gui/gui.h"
#include "engine/gui/package.h"
#include "tests/allocations.h"

#include <benchmark/benchmark.h>

namespace {

using namespace engine;

struct Written : gui::PackageSource {
    std::optional<std::string> Read(const std::string& package) override
    {
        if (package == "Look")
            return R"(<look><skin name="plate" fill="#34445F>#1E283A" radius="16" line="3 #56709A" lip="8 #000000"/>
                <style name="number" font="title" size="26" outline="2.5 #000000"/></look>)";
        if (package != "Test") return "<package/>";
        std::string text = "<package><form name='Hud'>";
        // Six columns and ten rows: box 7 gets x = 7 % 6 * 110 = 110 and y = 7 / 6 * 100 = 100.
        for (int i = 0; i < 60; ++i) {
            text +=
                Format("<box name='b{0}' skin='plate' x='{1}' y='{2}' w='100' h='60'>", i, i % 6 * 110, i / 6 * 100);
            if (i < 30) text += "<text name='num' style='number' cx='0' cy='0'/>";
            text += "</box>";
        }
        text += "</form><form name='Large'>";
        // Forty buttons with one title each give the 80 named widgets of the FormIsMade target.
        for (int i = 0; i < 40; ++i)
            text += Format("<button name='b{0}' skin='plate' pages='state' w='100' h='60'><text name='title' "
                           "style='number' text='Go {0}'>"
                           "<on if='state:1' alpha='0.5'/></text></button>",
                           i);
        text +=
            R"(</form><form name='List'><list name="list" cols="5" gap="20 10" scroll="y" x="20" right="20" y="20" bottom="20">
            <item kind="button" w="112" h="112" skin="plate" pages="isFarst rewardType"><pic name="iconBg"/><pic name="icon"/>
            <list name="str" flow="x"><item w="18" h="18"/></list><box show="isFarst:3"/><text name="number" style="number" right="8" bottom="2" w="100" align="right"/></item>
            </list></form></package>)";
        return text;
    }
};

Widget& Open(const char* form)
{
    auto& gui = The<Gui>();
    gui.SetPackageSource(std::make_unique<Written>());
    Widget& made = gui.Make(std::string("Test/") + form);
    made.SetVisible(true);
    return made;
}

// Target: 0.3 ms per frame and no memory allocation.
void MovingHud(benchmark::State& state)
{
    Widget& hud = Open("Hud");
    // The widgets are looked up once, so that building their paths and searching for them is not
    // part of the measured frames.
    std::vector<Ref<Widget>> boxes, texts;
    for (int i = 0; i < 60; ++i) boxes.push_back(&hud.At("b" + std::to_string(i)));
    for (int i = 0; i < 30; ++i) texts.push_back(&hud.At("b" + std::to_string(i) + ".num"));
    int frame = 0;
    const auto show = [&] {
        ++frame;
        // The shift runs from 0 to 6, so consecutive frames place a box differently. The numbers
        // below stay within 1000 to 9999, which keeps four digits in a text: frame 1 and text 2
        // give 7 + 262 + 1000 = 1269.
        for (int i = 0; i < 60; ++i) boxes[size_t(i)]->SetX(float(i % 6 * 110 + frame % 7));
        char number[16];
        for (int i = 0; i < 30; ++i) {
            std::snprintf(number, sizeof number, "%d", (frame * 7 + i * 131) % 9000 + 1000);
            texts[size_t(i)]->SetText(number);
        }
        The<Gui>().Frame(1 / 60.f);
        The<Gui>().CollectShapes();
    };
    // Warm-up frames let buffers reach their size before the allocations are counted.
    for (int i = 0; i < 200; ++i) show();
    const int64_t before = Allocations();
    for (auto _ : state) show();
    state.counters["allocations"] =
        benchmark::Counter(double(Allocations() - before), benchmark::Counter::kAvgIterations);
    EndServices();
}
BENCHMARK(MovingHud)->Unit(benchmark::kMicrosecond);

// Target: 5 ms for a form with 80 named widgets.
void FormIsMade(benchmark::State& state)
{
    Open("Large").Remove();
    for (auto _ : state) {
        Widget& form = The<Gui>().Make("Test/Large");
        benchmark::DoNotOptimize(form.At("b39.title").X());
        form.Remove();
        // A frame of zero length follows the removal inside the timed loop, so its cost counts
        // too.
        The<Gui>().Frame(0);
    }
    EndServices();
}
BENCHMARK(FormIsMade)->Unit(benchmark::kMicrosecond);

// Target: 10 ms for 500 cells, both for a new list and for refilling it.
void ListIsFilled(benchmark::State& state)
{
    // A pointer, because the loop may replace the form by a new one.
    Widget* form = &Open("List");
    const auto fill = [&] {
        form->At("list").SetCells(500, [](int i, Widget& cell) {
            cell.At("number").SetText(std::to_string(i * 31));
            cell.SetPage("rewardType", i % 5);
            cell.OnClick([i]() mutable { benchmark::DoNotOptimize(i); });
        });
        The<Gui>().CollectShapes();
    };
    fill();
    for (auto _ : state) {
        // With argument 0 the loop refills the existing cells. With 1 it gets a new form while the
        // timer is paused, so making the form is not counted but filling its first cells is.
        if (state.range(0)) {
            state.PauseTiming();
            form->Remove();
            The<Gui>().Frame(0);
            form = &The<Gui>().Make("Test/List");
            form->SetVisible(true);
            state.ResumeTiming();
        }
        fill();
    }
    EndServices();
}
BENCHMARK(ListIsFilled)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}
