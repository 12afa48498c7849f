#pragma once
#include "engine/gui/gui.h"
#include "engine/gui/package.h"
#include "engine/gui/tweens.h"
#include "tests/engine/base/base_test.h"

// Base of tests that write their own forms, touch them and check them without a display. The screen is 720 × 1440:
// one pixel is one unit.
template <class Base>
struct FormsOn : Base {
    struct Written : engine::gui::PackageSource {
        std::map<std::string, std::string> Packages;
        std::optional<std::string> Read(const std::string& package) override
        {
            const auto found = Packages.find(package);
            return found == Packages.end() ? std::nullopt : std::optional(found->second);
        }
    };

    engine::Widget& Show(const std::string& form, const std::string& look = "", const std::string& common = "")
    {
        auto written = std::make_unique<Written>();
        written->Packages["Look"] =
            "<look><color name='gold' value='#FFC83A'/><skin name='plate' fill='#31405B'/>" + look + "</look>";
        written->Packages["Common"] = "<package>" + common + "</package>";
        written->Packages["Test"] = "<package>" + form + "</package>";
        auto& gui = engine::The<engine::Gui>();
        gui.SetPackageSource(std::move(written));
        gui.SetWindow({720, 1440});
        gui.Sources.Text = [](const std::string& key) { return Texts.contains(key) ? Texts[key] : key; };
        engine::Widget& shown = gui.Make("Test/" + gui.Packages().FormsOf("Test").at(0));
        shown.SetVisible(true);
        return shown;
    }
    static inline std::map<std::string, std::string> Texts;

    static engine::Vec2 Middle(const engine::Widget& widget)
    {
        return widget.PointIn(engine::The<engine::Gui>().Root(), {widget.Width() / 2, widget.Height() / 2});
    }
    // Reports a touch as Input does, in pixels with y up. `point` is in units with y down.
    static bool Touch(engine::Touch::State phase, engine::Vec2 point, int finger = 0, bool isLost = false)
    {
        engine::Touch touch{finger, {point.X, 1440 - point.Y}, phase};
        touch.IsCancelled = isLost;
        // Uses the time of the next step, because Input passes a touch on in the frame after it was made.
        touch.Time = engine::The<engine::Clock>().WallTime() + double(engine::Clock::StepSeconds);
        const bool isTaken = engine::The<engine::Gui>().HandleTouch(touch);
        Advance();
        return isTaken;
    }
    static bool Down(engine::Vec2 point, int finger = 0) { return Touch(engine::Touch::State::Began, point, finger); }
    static void Move(engine::Vec2 point, int finger = 0) { Touch(engine::Touch::State::Moved, point, finger); }
    static void Up(engine::Vec2 point, int finger = 0) { Touch(engine::Touch::State::Ended, point, finger); }
    static void TapAt(engine::Vec2 point)
    {
        Down(point);
        Up(point);
    }
    static void Tap(const engine::Widget& widget) // as players do: they need a moment to see a new widget
    {
        while (engine::The<engine::Gui>().IsNew(widget)) Advance();
        TapAt(Middle(widget));
    }
    static void Advance(float seconds = 1 / 60.f)
    {
        for (float left = seconds; left > 0.0001f; left -= 1 / 60.f) {
            Base::Frame();
            engine::The<engine::Tweens>().Frame();
            engine::The<engine::Gui>().Frame(1 / 60.f);
        }
    }
};
using FormsTest = FormsOn<BaseTest>;
