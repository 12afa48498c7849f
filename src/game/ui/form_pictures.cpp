#include "game/ui/form_pictures.h"

#include "engine/app/texts.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/draw/context.h"
#include "engine/gui/gui.h"
#include "engine/gui/package.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace game {

using namespace engine;

namespace {

// Packages as they are written, so their samples are still in them.
class WrittenPackages : public gui::PackageSource {
public:
    std::optional<std::string> Read(const std::string& package) override
    {
        std::ifstream file("content/ui/" + package + ".xml", std::ios::binary);
        if (!file) return {};
        return std::string{std::istreambuf_iterator<char>(file), {}};
    }
};

struct Wish {
    std::string Form;
    int Width = 720, Height = 1440;
    Language Speaks = Language::ChineseSimplified;
    std::vector<std::string> Pages;
    float After = 2;
    bool IsBare = false;
};

Wish ReadWish(std::span<const std::string> arguments)
{
    Wish wish;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& argument = arguments[i];
        const auto next = [&] {
            if (++i >= arguments.size()) Fail("{0} needs a value", argument);
            return arguments[i];
        };
        if (argument == "--size") {
            const auto sides = next();
            const size_t cross = sides.find('x');
            if (cross == std::string::npos) Fail("--size 720x1200");
            wish.Width = ToInt(std::string_view(sides).substr(0, cross));
            wish.Height = ToInt(std::string_view(sides).substr(cross + 1));
        } else if (argument == "--lang") {
            wish.Speaks = next().starts_with("en") ? Language::English : Language::ChineseSimplified;
        } else if (argument == "--page") {
            while (i + 1 < arguments.size() && arguments[i + 1].find('=') != std::string::npos)
                wish.Pages.push_back(arguments[++i]);
        } else if (argument == "--after") {
            wish.After = ToFloat(next());
        } else if (argument == "--bare") {
            wish.IsBare = true;
        } else if (wish.Form.empty() && !argument.starts_with("--")) {
            wish.Form = argument;
        } else {
            Fail("form NAME [--size 720x1200] [--lang en] [--page reward=0] [--after 1.5] [--bare], not {0}",
                 argument);
        }
    }
    if (wish.Form.empty()) Fail("which form? Or all");
    return wish;
}

std::string AddressOf(const std::string& form)
{
    if (form.find('/') != std::string::npos) return form;
    std::vector<std::filesystem::path> files{std::filesystem::directory_iterator("content/ui"), {}};
    std::sort(files.begin(), files.end());
    for (const auto& file : files) {
        const std::string package = file.stem().string();
        if (file.extension() == ".xml" && package != "Look" && The<Gui>().Packages().Has(package, form))
            return package + "/" + form;
    }
    Fail("no package has a form \"{0}\"", form);
}

void Run(float seconds)
{
    auto& clock = The<Clock>();
    for (int i = 0; i < int(seconds * 60) + 3; ++i) {
        clock.BeginFrame(1 / 60.f);
        The<Assets>().Frame();
        The<Gui>().Frame(1 / 60.f);
        if (i < 3) The<Gui>().Paint(); // asks for its pictures
    }
}

void SetPages(Widget& form, const std::vector<std::string>& pages)
{
    for (const std::string& page : pages) { // "hangupBtn.statu=1"
        const size_t equals = page.find('=');
        std::string path = page.substr(0, equals);
        const size_t point = path.rfind('.');
        const std::string name = path.substr(point + 1);
        Widget& widget = point == std::string::npos ? form : form.At(path.substr(0, point));
        widget.SetPage(name, ToInt(std::string_view(page).substr(equals + 1)));
    }
}

void DrawBare(const Wish& wish)
{
    auto& gui = The<Gui>();
    gui.SetWindow({float(wish.Width), float(wish.Height)});
    Widget& form = gui.Make(AddressOf(wish.Form));
    form.ShowSamples();
    SetPages(form, wish.Pages);
    form.SetVisible(true);
    form.PlayAll("OpenAni");
    Run(wish.After);
    const Color night{0.08f, 0.11f, 0.16f, 1};
    Clear(&night);
    gui.Draw();
    std::filesystem::create_directories("build/forms");
    const std::string file = "build/forms/" + wish.Form.substr(wish.Form.find('/') + 1) + ".png";
    SavePng(ReadPicture(), file);
    std::printf("%s\n", file.c_str());
    form.Remove();
}

}

int DrawForms(std::span<const std::string> arguments)
{
    try {
        const Wish wish = ReadWish(arguments);
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        OpenWindow({"Cinderhold", wish.Width, wish.Height, true});
        The<Assets>().Mount("build/assets");
        auto& texts = The<Texts>();
        texts.SetLanguage(wish.Speaks);
        if (const auto bytes = The<Assets>().Bytes("Assets/GameMain/Configs/DataTables/Localization.bytes"))
            texts.Read(*bytes);
        auto& gui = The<Gui>();
        gui.Sources.Text = [&](const std::string& key) { return texts.Find(key); };
        gui.Sources.Language = PictureEnd(wish.Speaks);
        gui.SetSource(std::make_unique<WrittenPackages>());
        DrawBare(wish);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}

}
