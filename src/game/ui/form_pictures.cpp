/*
 * Draws forms of the interface packages into PNG files, without a visible window and without the
 * game's main loop. DrawForms reads the arguments, sets up window, assets, texts and package
 * source, and then draws one form or, for "all", every form plus a sheet of reduced pictures. The
 * drawing functions reach the engine through The, so this setup has to come before the first form
 * is made. Since no loop runs, Run advances clock, assets and interface by hand until the opening
 * animation has had its time.
 */
#include "game/ui/form_pictures.h"

#include "engine/app/texts.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/draw/context.h"
#include "engine/gui/gui.h"
#include "engine/gui/inspect.h"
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
    // The path is relative, so the program must be started in the folder that contains content/ui.
    // A file that can't be opened gives an empty optional.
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

// The first argument without leading dashes is the form's name; a second one ends in the usage
// message, as an unknown option does.
Wish ReadWish(std::span<const std::string> arguments)
{
    Wish wish;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& argument = arguments[i];
        // Moves the loop's own index, so the value is not read again as an argument. `argument`
        // still refers to the option, which the message names.
        const auto next = [&] {
            if (++i >= arguments.size()) Fail("{0} needs a value", argument);
            return arguments[i];
        };
        if (argument == "--size") {
            const auto sides = next();
            // "720x1200" has its x at position 3, which gives width 720 and height 1200.
            const size_t cross = sides.find('x');
            if (cross == std::string::npos) Fail("--size 720x1200");
            wish.Width = ToInt(std::string_view(sides).substr(0, cross));
            wish.Height = ToInt(std::string_view(sides).substr(cross + 1));
        } else if (argument == "--lang") {
            wish.Speaks = next().starts_with("en") ? Language::English : Language::ChineseSimplified;
        } else if (argument == "--page") {
            // Takes any number of following arguments as long as they contain "=": "--page
            // reward=0 tab.statu=1 --bare" yields two pages and leaves --bare to the loop.
            // SetPages relies on that "=" being there.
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

std::vector<std::string> Written()
{
    std::vector<std::string> packages;
    for (const auto& file : std::filesystem::directory_iterator("content/ui")) {
        const std::string name = file.path().stem().string();
        if (file.path().extension() == ".xml" && name != "Look") packages.push_back(name);
    }
    // A directory is listed in no particular order. Sorting keeps the sheet's order stable and
    // decides which package AddressOf finds first.
    std::sort(packages.begin(), packages.end());
    return packages;
}

// An address with a slash is returned unchecked. A bare name is searched in the packages in
// alphabetical order, and the first one that has it wins.
std::string AddressOf(const std::string& form)
{
    if (form.find('/') != std::string::npos) return form;
    for (const std::string& package : Written()) {
        if (The<Gui>().Packages().Has(package, form)) return package + "/" + form;
    }
    Fail("no package has a form \"{0}\"", form);
}

void Run(float seconds)
{
    auto& clock = The<Clock>();
    // The default of 2 seconds gives 123 steps: 120 for the time and 3 extra, so that even with 0
    // seconds the first three frames are painted and the pictures requested.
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
        // The last point separates widget and page set: "hangupBtn.statu=1" selects page 1 of
        // "statu" on the widget "hangupBtn". Without a point, `point + 1` wraps to 0, so the whole
        // path is the name and the form itself is meant.
        const size_t point = path.rfind('.');
        const std::string name = path.substr(point + 1);
        Widget& widget = point == std::string::npos ? form : form.At(path.substr(0, point));
        widget.SetPage(name, ToInt(std::string_view(page).substr(equals + 1)));
    }
}

// Samples come first, so that the pages asked for have the last word. The animation starts before
// Run, which moves it on to the wished moment. The picture can be read back only after Draw, and
// Inspect needs the form before it is removed. Removing it keeps it out of the next picture when
// DrawAll draws one form after another.
Picture DrawBare(const Wish& wish, const std::string& address)
{
    auto& gui = The<Gui>();
    gui.SetWindow({float(wish.Width), float(wish.Height)});
    Widget& form = gui.Make(address);
    form.ShowSamples();
    SetPages(form, wish.Pages);
    form.SetVisible(true);
    form.PlayAll("OpenAni");
    Run(wish.After);
    const Color night{0.08f, 0.11f, 0.16f, 1};
    Clear(&night);
    gui.Draw();
    Picture picture = ReadPicture();
    for (const std::string& trouble : gui::Inspect(form)) std::printf("  %s\n", trouble.c_str());
    const std::string file = "build/forms/" + address.substr(address.find('/') + 1) + ".png";
    SavePng(picture, file);
    std::printf("%s\n", file.c_str());
    form.Remove();
    return picture;
}

void DrawAll(const Wish& wish)
{
    std::vector<Picture> small; // a third of each, side by side
    for (const std::string& file : Written()) {
        for (const std::string& form : The<Gui>().Packages().FormsOf(file)) {
            const Picture whole = DrawBare(wish, file + "/" + form);
            // Integer division drops up to two columns and rows at the edge, so the blocks of 3 by
            // 3 read below stay inside the whole picture.
            Picture& picture = small.emplace_back(Picture{whole.Width / 3, whole.Height / 3, {}});
            for (int i = 0; i < picture.Width * picture.Height * 4; ++i) {
                // `i` counts bytes, four to a pixel. With a small width of 240, i = 965 is channel
                // 1 of pixel 241, at column 1 and row 1, and averages the source pixels 3 to 5 in
                // both directions.
                const int x = i / 4 % picture.Width * 3, y = i / 4 / picture.Width * 3;
                int sum = 0;
                for (int part = 0; part < 9; ++part)
                    sum += whole.Pixels[size_t(((y + part / 3) * whole.Width + x + part % 3) * 4 + i % 4)];
                picture.Pixels.push_back(uint8_t(sum / 9));
            }
        }
    }
    if (small.empty()) return;
    // Rows are rounded up: 10 forms make 8 columns and (10 + 7) / 8 = 2 rows. The first picture
    // sets the cell size, so the others must not be larger.
    const int columns = std::min(int(small.size()), 8), rows = (int(small.size()) + columns - 1) / columns;
    const int width = small[0].Width + 8, height = small[0].Height + 8;
    Picture sheet{columns * width, rows * height,
                  std::vector<uint8_t>(size_t(columns * width * rows * height) * 4, 90)};
    for (size_t i = 0; i < small.size(); ++i) {
        // The 8 extra pixels of a cell leave a border of 4 on each side. With small pictures of
        // 240 by 480, number 9 starts at left 1 * 248 + 4 = 252 and top 1 * 488 + 4 = 492.
        const int left = int(i) % columns * width + 4, top = int(i) / columns * height + 4;
        for (int y = 0; y < small[i].Height; ++y) {
            std::copy_n(small[i].Pixels.begin() + ptrdiff_t(y * small[i].Width * 4), small[i].Width * 4,
                        sheet.Pixels.begin() + ptrdiff_t(((top + y) * sheet.Width + left) * 4));
        }
    }
    SavePng(sheet, "build/forms/all.png");
    std::printf("build/forms/all.png\n");
}

}

int DrawForms(std::span<const std::string> arguments)
{
    try {
        const Wish wish = ReadWish(arguments);
        // SDL reads this variable when its video part starts, so it must be set before the window
        // opens. The 1 replaces a value that is already set.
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
        std::filesystem::create_directories("build/forms");
        if (wish.Form == "all")
            DrawAll(wish);
        else
            DrawBare(wish, AddressOf(wish.Form));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}

}
