/*
 * Packs the packages of the user interface, each as XML with sheets of its pictures. PackInterface
 * first lets gui::Packages check the package, which asks Content whether the pictures, texts and
 * effects exist. It then removes sample data, writes the XML and calls PackPictures. The package
 * Look also brings the font files. PackForms works separately and lists the forms of all packages.
 */
#include "engine/app/texts.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/gui/glyphs.h"
#include "engine/gui/package.h"
#include "engine/gui/pictures.h"
#include "pack/effects.h"
#include "pack/job.h"
#include "pack/packages.h"
#include "pack/pictures.h"
#include "pack/texts.h"

#include <pugixml.hpp>

#include <set>
#include <sstream>

namespace pack {

using namespace engine;

namespace {

// Checks whether the pictures, texts and effects that packages use exist in content/.
class Content : public PackageFiles {
public:
    using PackageFiles::PackageFiles;

    bool HasPicture(const std::string& address) override
    {
        // Pictures of some packages, such as Icon_Role, are accepted without a check, because other jobs check them.
        const std::string package = address.substr(0, address.find('/'));
        for (const char* made : {"Film", "Vertan", "Icon_Role", "Icon_Monster"}) {
            if (package == made) return true;
        }
        return m_Job.Has("ui/" + address + ".svg") || m_Job.Has("ui/" + address + ".png");
    }

    bool HasText(const std::string& key) override
    {
        // The keys are read at the first question and kept for the rest of the job. An empty set
        // counts as not read yet.
        if (m_Keys.empty()) m_Keys = ReadTextKeys(m_Job);
        return m_Keys.contains(key);
    }

    bool HasEffect(int id) override
    {
        // Without the table no id can be checked, so all are accepted.
        if (!m_Job.Has("effects/ui.tsv")) return true;
        if (m_Effects.empty()) m_Effects = ReadEffects(m_Job, "effects/ui.tsv");
        return m_Effects.contains(id);
    }

private:
    TextKeys m_Keys;
    std::map<int, EffectLine> m_Effects;
};

// Removes the attribute "sample" and the elements named "sample" at every depth, so that this data
// does not reach the game.
void RemoveSamples(pugi::xml_node node)
{
    node.remove_attribute("sample");
    for (pugi::xml_node child = node.first_child(); child;) {
        // Taken before the removal, because remove_child destroys the child and its link to the
        // next one.
        const pugi::xml_node next = child.next_sibling();
        if (child.type() == pugi::node_comment || std::string_view(child.name()) == "sample")
            node.remove_child(child);
        else
            RemoveSamples(child);
        child = next;
    }
}

// Takes the list by value, because PackPictures needs the complete list again for the next
// language.
std::vector<SheetPicture> PicturesForLanguage(std::vector<SheetPicture> pictures, std::string_view language)
{
    // A name that WithoutLanguage changes belongs to one language, and stays only if it ends with
    // the wanted suffix. Pictures without a language stay in every sheet.
    std::erase_if(pictures, [&](const SheetPicture& picture) {
        return gui::WithoutLanguage(picture.Name) != picture.Name && !picture.Name.ends_with(language);
    });
    return pictures;
}

void PackPictures(Job& job, const std::string& package)
{
    std::vector<SheetPicture> pictures = PicturesOf(job, package);
    // Common and Location get these extra sheets in addition to their .pics file below.
    if (package == "Common") job.Write("UI/UIAtlas/Common/IconAtlas.spriteatlas", MakeSheet(pictures));
    if (package == "Location") {
        for (const Language language : {Language::ChineseSimplified, Language::ChineseTraditional, Language::English})
            job.Write(Format("UI/UIAtlas/{0}/IconAtlas.spriteatlas", LanguageName(language)),
                      MakeSheet(PicturesForLanguage(pictures, PictureSuffix(language))));
    }
    // This must stay the last use of the list, because the move empties it.
    if (!pictures.empty()) job.Write("UI/" + package + ".pics", MakeSheet(std::move(pictures)));
}

}

// Packs an interface package with its pictures. Creates all its widgets once to find errors.
void PackInterface(Job& job)
{
    const std::string package = Stem(job.Source());
    const std::string text = job.Read(job.Source());
    Content content(job);
    gui::Packages packages(content, [&](const gui::FileLocation& location, const std::string& complaint) {
        const std::string file = location.File ? *location.File : job.Source();
        // Errors in the packages Look and Common are only reported by their own jobs.
        if (file == job.Source()) job.Error(file, location.Line, complaint);
    });
    if (package != "Look") packages.Check(package);

    pugi::xml_document document;
    // A package that is not well-formed XML ends here, before anything is written.
    if (!document.load_buffer(text.data(), text.size())) return;
    RemoveSamples(document);
    std::ostringstream written;
    document.save(written, "", pugi::format_raw | pugi::format_no_declaration);
    job.Write("UI/" + package + ".xml", written.str());
    PackPictures(job, package);

    // The fonts are shared by all packages, so only the job of Look writes them.
    if (package != "Look") return;
    for (const gui::FontFile& font : gui::FontFiles()) {
        const auto bytes = ReadFile(font.Installed);
        if (!bytes) Fail("the font {0} is not installed", font.Installed);
        // Cuts the prefix by its length without comparing it, so each Asset must start with it:
        // "Assets/GameMain/Fonts/a.ttf" becomes "Fonts/a.ttf".
        job.Write(std::string(font.Asset).substr(std::string_view("Assets/GameMain/").size()), *bytes);
    }
}

// Writes a list of all forms with their packages, so that the game can find a form by its name.
void PackForms(Job& job)
{
    std::string forms;
    // Spans all packages, because the game looks for a form by its name alone.
    std::set<std::string> names;
    for (const std::string& file : job.List("ui", ".xml")) {
        // another job reports the errors in `file`
        const auto ignore = [](const gui::FileLocation&, const std::string&) {};
        const gui::Element root = gui::ReadElements(file, job.Read(file), ignore);
        // Only direct children of the root count as forms; deeper elements are not searched.
        for (const gui::Element& element : root.Children) {
            if (element.Tag != "form") continue;
            const std::string name = element.Get("name");
            if (!names.insert(name).second)
                job.Error(file, element.Location.Line,
                          Format("the form \"{0}\" already exists in another package", name));
            // The form "MenuForm" in ui/Menu.xml gives the line "Menu/MenuForm".
            forms += Stem(file) + "/" + name + "\n";
        }
    }
    job.Write("UI/forms.txt", forms);
}

}
