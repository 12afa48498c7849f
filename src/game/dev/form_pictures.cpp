/*
 * Saves pictures of forms under build/forms, taken either in the running game or straight from the
 * interface packages. DrawForms reads the options and leaves a single form to DrawOne, and several
 * forms or "all" to DrawSheet. Both use GamePhotographer for forms that the game can open and
 * PackagePhotographer for the others, or for all of them with --bare. Both photographers work on
 * the same global services, so one is destroyed before the other is created. Errors thrown on the
 * way end in DrawForms, which prints them and returns 1.
 */
#include "game/dev/form_pictures.h"

#include "engine/app/app.h"
#include "engine/app/forms.h"
#include "engine/app/settings.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/draw/context.h"
#include "engine/draw/drawing.h"
#include "engine/gui/gui.h"
#include "engine/gui/inspect.h"
#include "engine/gui/package.h"
#include "engine/world/world.h"
#include "game/core/enums/lobby.h"
#include "game/core/form_ids.h"
#include "game/core/setting_keys.h"
#include "game/core/setting_manager.h"
#include "game/data/rows/goods.h"
#include "game/data/tables.h"
#include "game/dev/player.h"
#include "game/dev/sample_player.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/ui/gui_sources.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>

namespace game {

using namespace engine;
namespace fs = std::filesystem;

namespace {

// Reads the interface packages from content/, because the packed ones no longer contain sample texts and pictures.
class SourcePackages : public gui::PackageSource {
public:
    std::optional<std::string> Read(const std::string& package) override
    {
        // The path is relative to the working directory, so this only works in the project's
        // folder, which DrawForms checks first.
        return ReadFile("content/ui/" + package + ".xml");
    }
};

struct PictureOptions {
    std::vector<std::string> Forms;
    int Width = 720, Height = 1440;
    Language ShownLanguage = Language::English;
    std::vector<std::string> Pages;
    // Without a value, the photographer chooses the time: two seconds for a form from its package,
    // MomentOf(name) for a form in the game.
    std::optional<float> Delay;
    bool HasNoGame = false, HasAllItems = false;
};

// `name`: "German", or the suffix of the language's pictures, such as "tw".
Language ReadLanguage(const std::string& name)
{
    // The name has to match exactly, including upper and lower case.
    for (const Language language : SettingManager::Languages) {
        if (name == LanguageName(language) || name == PictureSuffix(language)) return language;
    }
    Fail("there is no language {0}, only {1}", name, Join(SettingManager::Languages, ", ", LanguageName));
}

PictureOptions ReadOptions(std::span<const std::string> arguments)
{
    PictureOptions pictureOptions;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& argument = arguments[i];
        // Moves the loop's own index on, so that the value is not read again as a form's name.
        // `argument` still refers to the option, which the error message needs.
        const auto next = [&] {
            if (++i >= arguments.size()) Fail("{0} needs a value", argument);
            return arguments[i];
        };
        if (argument == "--size") {
            const auto sides = next();
            // For "720x1200" the cross is at index 3: the width is read from "720" and the height
            // from "1200".
            const size_t cross = sides.find('x');
            if (cross == std::string::npos) Fail("--size 720x1200");
            pictureOptions.Width = ToInt(std::string_view(sides).substr(0, cross));
            pictureOptions.Height = ToInt(std::string_view(sides).substr(cross + 1));
        } else if (argument == "--lang") {
            pictureOptions.ShownLanguage = ReadLanguage(next());
        } else if (argument == "--page") {
            // Takes the following arguments as long as they contain '='. The first one without it
            // ends the list and is read as an option or a form's name.
            while (i + 1 < arguments.size() && arguments[i + 1].find('=') != std::string::npos)
                pictureOptions.Pages.push_back(arguments[++i]);
        } else if (argument == "--after") {
            pictureOptions.Delay = ToFloat(next());
        } else if (argument == "--bare") {
            pictureOptions.HasNoGame = true;
        } else if (argument == "--rich") {
            pictureOptions.HasAllItems = true;
        } else if (!argument.starts_with("--")) {
            pictureOptions.Forms.push_back(argument);
        } else {
            Fail("form NAME [--size 720x1200] [--lang tw] [--page reward=0] [--after 1.5] [--bare] [--rich], not {0}",
                 argument);
        }
    }
    // From here on Forms has at least one element. DrawForms, DrawOne and FindForms read Forms[0]
    // without a check of their own.
    if (pictureOptions.Forms.empty()) Fail("name a form, or \"all\"");
    return pictureOptions;
}

// Forms that close by themselves or change for longer than two seconds, with the best time for a picture.
struct Moment {
    const char* Form;
    float Delay;
};
constexpr Moment Moments[] = {{"TipsForm", 0.8f}, {"BossWarningForm", 1}, {"FinishForm", 5}, {"OpenBoxForm", 3}};

float MomentOf(const std::string& form)
{
    for (const Moment& moment : Moments) {
        if (form == moment.Form) return moment.Delay;
    }
    return 2;
}

// Pages of the lobby are opened by its bottom bar, so that the bar marks the current page.
struct LobbyPage {
    UIFormId Form;
    MenuPanelIndexEnum Panel;
};
constexpr LobbyPage LobbyPages[] = {{UIFormId::RelicForm, MenuPanelIndexEnum::Relic},
                                    {UIFormId::DailyMissionForm, MenuPanelIndexEnum::Adventure},
                                    {UIFormId::RoleForm, MenuPanelIndexEnum::Role},
                                    {UIFormId::MallForm, MenuPanelIndexEnum::Mall}};

std::vector<std::string> PackageNames()
{
    std::vector<std::string> packages;
    for (const auto& file : fs::directory_iterator("content/ui")) {
        const std::string name = file.path().stem().string();
        if (file.path().extension() == ".xml" && name != "Look") packages.push_back(name);
    }
    // The order of a directory's files is unspecified. Sorting keeps the sheet's order, and the
    // package that AddressOf finds first, the same from run to run.
    std::sort(packages.begin(), packages.end());
    return packages;
}

std::string AddressOf(const std::string& form)
{
    // A name with a slash already is an address of the form package/form and is returned without a
    // search.
    if (form.find('/') != std::string::npos) return form;
    for (const std::string& package : PackageNames()) {
        if (The<Gui>().Packages().Has(package, form)) return package + "/" + form;
    }
    Fail("no package has a form \"{0}\"", form);
}

void SetPages(Widget& form, const std::vector<std::string>& pages)
{
    for (const std::string& page : pages) { // element, controller and page, such as "hangupBtn.statu=1"
        const size_t equals = page.find('=');
        std::string path = page.substr(0, equals);
        const size_t point = path.rfind('.');
        // "hangupBtn.statu=1" has its last point at index 9, so this gives the controller "statu",
        // and the widget is looked up as "hangupBtn". Without a point, npos + 1 wraps around to 0:
        // the whole path is the controller's name, and it belongs to the form itself.
        const std::string name = path.substr(point + 1);
        Widget& widget = point == std::string::npos ? form : form.At(path.substr(0, point));
        widget.SetPage(name, ToInt(std::string_view(page).substr(equals + 1)));
    }
}

void SaveAndInspect(const Widget& form, const Picture& picture, const std::string& name)
{
    for (const std::string& trouble : gui::Inspect(form)) std::printf("  %s\n", trouble.c_str());
    const std::string file = "build/forms/" + name + ".png";
    SavePng(picture, file);
    std::printf("%s\n", file.c_str());
}

// Draws a form from its package without starting the game, with its sample texts and pictures.
class PackagePhotographer {
public:
    explicit PackagePhotographer(const PictureOptions& pictureOptions) : m_Options(pictureOptions)
    {
        OpenWindow({"Cinderhold", pictureOptions.Width, pictureOptions.Height, true});
        The<Assets>().Mount("build/assets");
        auto& texts = The<engine::Texts>();
        texts.SetLanguage(pictureOptions.ShownLanguage);
        // If there are no bytes, the texts are not read and the drawing goes on without them.
        if (const auto bytes = The<Assets>().Bytes("Assets/GameMain/Configs/DataTables/Localization.bytes"))
            texts.Read(*bytes);
        auto& gui = The<Gui>();
        // Has to come before the next lines, which replace single sources with those for drawing
        // without the game.
        FillGuiSources();
        gui.Sources.Effect = nullptr; // no effects: only the game loads their table
        gui.Sources.Language = PictureSuffix(pictureOptions.ShownLanguage);
        gui.SetPackageSource(std::make_unique<SourcePackages>());
    }
    ~PackagePhotographer() { EndServices(); }

    Picture Draw(const std::string& address)
    {
        auto& gui = The<Gui>();
        Widget& form = gui.Make(address);
        form.ShowSamples();
        SetPages(form, m_Options.Pages);
        form.SetVisible(true);
        form.PlayAll("OpenAni");
        Run(m_Options.Delay.value_or(2));
        gui.CollectShapes(); // determines which animated figures are visible
        The<Drawing>().Draw();
        // The background seen wherever the form leaves the screen free. It is cleared after
        // The<Drawing>().Draw() and before gui.Draw(), so that the interface lies on top of it.
        const Color night{0.08f, 0.11f, 0.16f, 1};
        Clear(&night);
        gui.Draw();
        const Picture picture = ReadPicture();
        // The file is named after the part behind the slash: the address "Main/TipsForm" would
        // give build/forms/TipsForm.png.
        SaveAndInspect(form, picture, address.substr(address.find('/') + 1));
        // DrawSheet draws many forms with one photographer, so each has to be gone before the next
        // is made.
        form.Remove();
        return picture;
    }

private:
    static void Run(float seconds)
    {
        // Advances by fixed steps of 1/60 second, so the picture does not depend on the computer's
        // speed. Two seconds take 2 * 60 + 3 = 123 frames; the three extra ones make up for the
        // first three, in which pictures are still being requested.
        for (int i = 0; i < int(seconds * 60) + 3; ++i) {
            The<Clock>().BeginFrame(1 / 60.f);
            The<Assets>().Frame();
            The<World>().Frame(1 / 60.f);
            The<Gui>().Frame(1 / 60.f);
            if (i < 3) The<Gui>().CollectShapes(); // requests the pictures that the form needs
        }
    }
    // Only a reference: the options have to outlive the photographer, as the local variable in
    // DrawForms does.
    const PictureOptions& m_Options;
};

// Gives the player all heroes, and some of each item.
void GiveAll()
{
    for (const int role : The<NewRoleManager>().GetAllRoleId()) UnlockHero(role);
    for (const DRItem* item : Rows<DRItem>().All()) The<ItemManager>().AddItem(item->Id, 10, "测试获得");
}

// Draws the form in the game, for an advanced player on a fixed day.
class GamePhotographer : public Player {
public:
    explicit GamePhotographer(const PictureOptions& pictureOptions) : m_Options(pictureOptions)
    {
        // The sample player has to be in the folder before Start, so that the game finds it when
        // it loads the player.
        WriteSamplePlayer("content/samples/player", Folder());
        RunOptions options = WithPictures(Headless(7), pictureOptions.Width, pictureOptions.Height);
        // Set before BeginUnguided, so that the language is already chosen when the game begins.
        // The lambda holds a copy of the language, because it is stored in the options and moved
        // along with them.
        options.Begin = [speaks = pictureOptions.ShownLanguage](engine::App& app) {
            The<Settings>().Set(Constant::Setting::Language, LanguageName(speaks));
            BeginUnguided(app);
        };
        Start(std::move(options));
        WaitForLobby();
        // GiveAll needs the managers and tables of the started game. ClearLobby comes after it, so
        // that it also deals with forms that the gifts may have opened.
        if (pictureOptions.HasAllItems) GiveAll();
        ClearLobby();
    }

    Picture Draw(UIFormId id, const std::string& name)
    {
        auto& forms = The<Forms>();
        const bool isAlwaysOpen = forms.Find(id) != nullptr;
        // Has to be noted before the form opens: the loop below closes whatever lies outside this
        // list, and the lobby must not be among it.
        const auto before = forms.OpenedForms();
        const auto* page = std::find_if(std::begin(LobbyPages), std::end(LobbyPages),
                                        [id](const LobbyPage& one) { return one.Form == id; });
        const bool isPage = page != std::end(LobbyPages);
        if (id == UIFormId::AdsForm) forms.SetVisible(UIFormId::MenuForm, false); // as the game does for this form
        // A page of the lobby is opened through MenuForm with its panel; other forms are opened
        // directly with their sample data.
        const Loading opening =
            isPage ? forms.Open(UIFormId::MenuForm, page->Panel) : forms.Open(id, forms.Sample(id));
        // Waits at most 600 frames, which are 10 seconds at 60 frames per second. Loading can end
        // without the form being open, so both are required here and are reported separately
        // below.
        for (int i = 0; i < 600 && !(opening.IsDone() && forms.Find(id)); ++i) Frame();
        if (opening.IsFailed()) Fail("{0} does not open: {1}", name, opening.Reason());
        if (!forms.Find(id)) Fail("{0} does not open", name);
        Widget& form = *forms.Find(id)->RootWidget();
        SetPages(form, m_Options.Pages);
        // --after goes before the form's own moment. A form that is not in `Moments` gets int(2 *
        // 60) + 1 = 121 frames.
        for (int i = 0; i < int(m_Options.Delay.value_or(MomentOf(name)) * 60) + 1; ++i) {
            Frame();
            // close forms that opened above `form`, such as a stage's tip
            for (engine::Form* one : forms.OpenedForms()) {
                if (one->RootWidget() != &form && !Contains(before, one)) one->Close();
            }
        }
        const std::string file = "build/forms/" + name + ".png";
        // SavePicture writes to a file, but the sheet needs the pixels, so they are read back from
        // there.
        App->SavePicture(file);
        const Picture picture = Picture::Read(ReadFile(file).value_or(""));
        SaveAndInspect(form, picture, name);
        forms.Close(id);
        if (isAlwaysOpen) forms.Open(id); // open the form again without the sample data
        // Returns to the lobby's main panel, so that the next form does not start from the page
        // just drawn.
        if (isPage) forms.Open(UIFormId::MenuForm, MenuPanelIndexEnum::MenuMain);
        forms.SetVisible(UIFormId::MenuForm, true);
        Frame(); // deliver the events that closing the form has caused, before the next form opens
        return picture;
    }

private:
    const PictureOptions& m_Options;
};

// Finds the id of a form by its package's name. A few ids lack the suffix "Form" of that name.
std::optional<UIFormId> IdOf(const std::string& form)
{
    // The full name is tried first, and only if that fails the name without its last four letters.
    // A name that does not end in "Form" keeps the empty result of the first search.
    const auto id = FormByName(form);
    return id || !form.ends_with("Form") ? id : FormByName(std::string_view(form).substr(0, form.size() - 4));
}

// Returns the id if the game can open the form: it has a class and a row in the form table.
std::optional<UIFormId> FindOpenableForm(const std::string& form)
{
    const auto id = IdOf(form);
    return id && The<Forms>().Has(*id) ? id : std::nullopt;
}

void DrawOne(const PictureOptions& pictureOptions)
{
    const std::string& form = pictureOptions.Forms[0];
    // IdOf needs no running game, so a name without an id does not start one. Whether the form can
    // really be opened is known only inside the game, hence the second check after the
    // photographer is constructed. Leaving this block ends the game before the packages are opened
    // below.
    if (!pictureOptions.HasNoGame && IdOf(form)) {
        GamePhotographer photographer(pictureOptions);
        if (const auto id = FindOpenableForm(form)) return void(photographer.Draw(*id, form));
    }
    // The photographer is constructed before AddressOf runs, because C++ evaluates the object of a
    // call before its arguments. AddressOf depends on this: it searches the packages that the
    // constructor sets up.
    PackagePhotographer(pictureOptions).Draw(AddressOf(form)); // the game itself cannot open this form
}

Picture ShrinkToThird(const Picture& whole) // reduces a picture to a third of its width and height
{
    // The division drops one or two leftover columns and rows, so the blocks of 3 x 3 pixels below
    // stay inside `whole`.
    Picture small{whole.Width / 3, whole.Height / 3, {}};
    // `i` counts bytes, four per pixel, and i % 4 is the colour channel. With a small width of
    // 240, i = 966 is channel 2 of pixel 241, which lies in column 1 of row 1. Its value is the
    // average of that channel over columns 3 to 5 and rows 3 to 5 of `whole`.
    for (int i = 0; i < small.Width * small.Height * 4; ++i) {
        const int x = i / 4 % small.Width * 3, y = i / 4 / small.Width * 3;
        int sum = 0;
        for (int part = 0; part < 9; ++part)
            sum += whole.Pixels[size_t(((y + part / 3) * whole.Width + x + part % 3) * 4 + i % 4)];
        small.Pixels.push_back(uint8_t(sum / 9));
    }
    return small;
}

struct PackageForm {
    std::string Package, Name;
};

// Finds the forms to draw in their packages. Throws an error that names all missing forms.
std::vector<PackageForm> FindForms(const PictureOptions& pictureOptions)
{
    const bool isAll = pictureOptions.Forms[0] == "all";
    // Starts with all requested names and loses each one that a package has; what remains is
    // reported. For "all" there is nothing to miss.
    std::vector<std::string> missing = isAll ? std::vector<std::string>() : pictureOptions.Forms;
    std::vector<PackageForm> found;
    for (const std::string& package : PackageNames()) {
        // Needs a photographer, since its setup makes the packages available. A form that exists
        // in several packages is returned once for each of them.
        for (const std::string& form : The<Gui>().Packages().FormsOf(package)) {
            if (isAll || Contains(pictureOptions.Forms, form)) found.push_back({package, form});
            std::erase(missing, form);
        }
    }
    if (!missing.empty()) Fail("no package has a form {0}", Join(missing, ", "));
    return found;
}

void DrawSheet(const PictureOptions& pictureOptions)
{
    std::vector<Picture> small; // reduced pictures for one sheet
    // Addresses of forms to draw without the game. They are collected first and drawn after the
    // game has ended.
    std::vector<std::string> bare;
    if (!pictureOptions.HasNoGame) {
        GamePhotographer photographer(pictureOptions);
        // A form that fails is reported and left out of the sheet, and the loop goes on with the
        // next one.
        for (const auto& [package, form] : FindForms(pictureOptions)) {
            const auto id = FindOpenableForm(form);
            if (!id)
                bare.push_back(package + "/" + form);
            else if (!TryCall(form, [&] { small.push_back(ShrinkToThird(photographer.Draw(*id, form))); }))
                std::printf("  %s does not open\n", form.c_str());
        }
    }
    {
        PackagePhotographer packages(pictureOptions);
        // With --bare the forms are looked up only now, because FindForms needs the packages that
        // `packages` has just set up.
        if (pictureOptions.HasNoGame) {
            for (const auto& [package, form] : FindForms(pictureOptions)) bare.push_back(package + "/" + form);
        }
        for (const std::string& address : bare) small.push_back(ShrinkToThird(packages.Draw(address)));
    }
    if (small.empty()) Fail("no form was drawn");
    // The rows are rounded up: 19 pictures take 8 columns and (19 + 7) / 8 = 3 rows. `small` is
    // not empty here, so `columns` is at least 1.
    const int columns = std::min(int(small.size()), 8), rows = (int(small.size()) + columns - 1) / columns;
    // The first picture sets the size of all cells, which fits because all pictures are taken with
    // the same options. At 720 x 1440 a reduced picture has 240 x 480 pixels and its cell 248 x
    // 488, which leaves a margin of 4 on each side.
    const int width = small[0].Width + 8, height = small[0].Height + 8;
    Picture sheet{columns * width, rows * height,
                  std::vector<uint8_t>(size_t(columns * width * rows * height) * 4, 90)};
    for (size_t i = 0; i < small.size(); ++i) {
        // Picture 9 lies in column 1 of row 1, so its corner is at left = 248 + 4 = 252 and top =
        // 488 + 4 = 492.
        const int left = int(i) % columns * width + 4, top = int(i) / columns * height + 4;
        for (int y = 0; y < small[i].Height; ++y) {
            // Copied row by row, because a row of the sheet is longer than a row of the picture.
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
        const PictureOptions pictureOptions = ReadOptions(arguments);
        if (!fs::exists("content/ui"))
            Fail("Forms are drawn from the project's folder. Go there and run ./run form {0}",
                 pictureOptions.Forms[0]);
        // Has to happen before a photographer opens its window.
        HideDisplay();
        if (pictureOptions.Forms.size() > 1 || pictureOptions.Forms[0] == "all")
            DrawSheet(pictureOptions);
        else
            DrawOne(pictureOptions);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}

}
