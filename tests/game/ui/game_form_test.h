#pragma once
#include "engine/app/forms.h"
#include "tests/engine/gui/forms.h"

// Base of tests that define game forms and their packages, touch them and let time pass.
struct GameFormTest : FormsTest {
    static inline std::map<int, engine::FormInfo> Table;

    // Registers T as the class of form `id`. Its widgets are the form `name` in the package "Test".
    template <class T>
    static void AddForm(int id, const std::string& name, const engine::FormInfo& info = {})
    {
        auto& forms = engine::The<engine::Forms>();
        Table[id] = info;
        Table[id].Asset = "Test/" + name;
        forms.Add<T>("Test/" + name);
        forms.SetTable([](int wanted) { return Table.contains(wanted) ? &Table[wanted] : nullptr; });
    }
    static void Advance(float seconds = 1 / 60.f)
    {
        for (float left = seconds; left > 0.0001f; left -= 1 / 60.f) {
            auto& forms = engine::The<engine::Forms>();
            forms.OpenPending();
            FormsTest::Advance();
            forms.Update(1 / 60.f, 1 / 60.f);
        }
    }
    static engine::Widget& Open(int id, std::any data = {})
    {
        engine::The<engine::Forms>().Open(id, std::move(data));
        Advance();
        return *engine::The<engine::Forms>().Find(id)->RootWidget();
    }
    // Removes the errors that contain `part` from the log; false: there was no such error.
    bool TakeError(const std::string& part)
    {
        return std::erase_if(Errors, [&](const std::string& error) { return error.find(part) != error.npos; }) > 0;
    }
    static void Press(engine::Widget& widget)
    {
        Tap(widget);
        Advance();
    }
};
