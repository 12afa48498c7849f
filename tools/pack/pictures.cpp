/*
 * Gathers the named pictures of an interface package and lays out a sheet of those that players
 * can collect. PicturesOf reads the picture files, then lets AddPortraits and AddIcons work on the
 * same list. PictureNames finds names from file names and the package's XML, without reading a
 * picture. DrawAllPictures calls PicturesOf once for each package it needs and keeps the results,
 * because its rows only point to the images.
 */
#include "pack/pictures.h"

#include "engine/base/text.h"
#include "engine/gui/package.h"
#include "game/data/rows/heroes.h"
#include "pack/icons.h"
#include "pack/portraits.h"
#include "pack/table.h"
#include "pack/weapon_models.h"

#include <algorithm>
#include <map>

namespace pack {

using engine::Format;

namespace {

// Reports pictures that are equal, because players could not distinguish the items or skills that they show.
void CheckPicturesDiffer(Job& job, const std::string& package, const std::vector<SheetPicture>& pictures)
{
    // The keys are views of the pixels inside `pictures`, not copies, so that list must not change
    // while the map exists.
    std::map<std::string_view, const SheetPicture*> seen;
    for (const SheetPicture& picture : pictures) {
        const auto& pixels = picture.Image.Pixels;
        const auto [other, isNew] =
            seen.emplace(std::string_view(reinterpret_cast<const char*>(pixels.data()), pixels.size() * 4), &picture);
        // The first picture stays in the map, so if A, B and C are equal, the errors name A and B,
        // then A and C.
        if (!isNew)
            job.Error("ui/" + package + ".xml", 0,
                      Format("{0} and {1} have the same picture", other->second->Name, picture.Name));
    }
}

}

std::vector<SheetPicture> PicturesOf(Job& job, const std::string& package)
{
    std::vector<SheetPicture> pictures;
    for (const char* ending : {".svg", ".png"}) {
        for (const std::string& file : job.List("ui/" + package, ending)) {
            // A file that fails is reported and left out, and the others are still read.
            try {
                pictures.push_back(ReadSheetPicture(Stem(file), job.Read(file)));
            } catch (const std::exception& error) {
                job.Error(file, 1, error.what());
            }
        }
    }
    AddPortraits(job, package, pictures);
    AddIcons(job, package, pictures);
    // This has to come last, so that it also compares what the two calls above have added.
    if (package == "Icon_Prop" || package == "Icon_Skill") CheckPicturesDiffer(job, package, pictures);
    return pictures;
}

NameSet PictureNames(Job& job, const std::string& package)
{
    NameSet names = PortraitNames(job, package);
    for (const char* ending : {".svg", ".png"}) {
        for (const std::string& file : job.List("ui/" + package, ending)) names.insert(Stem(file));
    }
    const std::string file = "ui/" + package + ".xml";
    // A package may consist of pictures alone, without an XML file.
    if (!job.Has(file)) return names;
    // another job reports these errors
    const auto ignore = [](const engine::gui::FileLocation&, const std::string&) {};
    for (const auto& element : engine::gui::ReadElements(file, job.Read(file), ignore).Children) {
        if (element.Tag == "item") names.emplace(element.Get("name"));
    }
    return names;
}

void DrawAllPictures(Job& job)
{
    // The pointers in `rows` lead into these lists. A map does not move its values when it grows,
    // and a list is not changed once it is filled.
    std::map<std::string, std::vector<SheetPicture>> packages;
    std::vector<std::vector<const Picture*>> rows(1);
    // Adds to the last row the pictures whose names start with `begin`, sorted by name. That can
    // be several or none.
    const auto show = [&](const std::string& package, const std::string& begin) {
        const auto [found, isNew] = packages.try_emplace(package);
        if (isNew) found->second = PicturesOf(job, package);
        std::vector<const SheetPicture*> some;
        for (const SheetPicture& picture : found->second) {
            if (picture.Name.starts_with(begin)) some.push_back(&picture);
        }
        std::sort(some.begin(), some.end(), [](auto* a, auto* b) { return a->Name < b->Name; });
        for (const SheetPicture* picture : some) rows.back().push_back(&picture->Image);
    };
    for (const game::DRNewRoleBase* role : Table<game::DRNewRoleBase>(job)) {
        show("Icon_Role", Format("icon_role_{0}1", role->Id));
        show("Icon_Prop", Format("icon_piece_role_{0}", role->Id));
        for (const int star : {0, 1, 3, 5})
            show("Icon_Equip", Format("icon_piece_weapon_{0}_{1}", role->RoleWeapon, star));
        show("Icon_Prop", Format("icon_piece_weapon_{0}1", role->Id));
        show("Icon_Skill", Format("icon_skill_{0}", role->Id));
        // Starts the row for the next hero. The one left over at the end stays empty and takes up
        // no height.
        rows.emplace_back();
    }
    for (const auto& [package, begin] : {std::pair<const char*, const char*>{"Icon_Prop", "icon_item_"},
                                         {"Ui_RelicWear", "relic"},
                                         {"Icon_Skill", "chip_"},
                                         {"Icon_Talent", "talent_"},
                                         {"Icon_Common", "icon_chapter_"}}) {
        show(package, begin);
        rows.emplace_back();
    }

    constexpr int CellSize = 150, MaxPerRow = 16; // size of a picture in pixels; maximum number of pictures in a row
    std::vector<std::pair<const Picture*, std::pair<int, int>>> spots;
    int y = 0;
    for (const auto& row : rows) {
        // Long rows wrap: picture 18 goes to column 2 of the second line, at x = 300 and y + 150.
        for (size_t i = 0; i < row.size(); ++i)
            spots.push_back({row[i], {int(i) % MaxPerRow * CellSize, y + int(i) / MaxPerRow * CellSize}});
        // Rounds up to whole lines: 17 pictures take 2 lines or 300 pixels, and an empty row takes
        // 0.
        y += (int(row.size()) + MaxPerRow - 1) / MaxPerRow * CellSize;
    }
    Picture sheet(MaxPerRow * CellSize, y, {0x22, 0x2B, 0x38, 255});
    // The height of the sheet is known only now, which is why the spots were collected first.
    // Pictures keep their own size and are not scaled to the cell.
    for (const auto& [picture, at] : spots) sheet.Draw(*picture, at.first, at.second);
    job.Write("pictures.png", sheet.Png());
}

}
