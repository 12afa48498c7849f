/*
 * The command line program for packing content. main turns the arguments into words, and
 * RunCommand gets them together with the table Commands, whose functions do the work. PackContent
 * collects the errors of all its steps in packed.Errors; this one list decides whether the
 * players' file is written and which exit code is returned. Wrong usage and other failures throw,
 * and main prints their message and returns 1.
 */
#include "engine/base/assets.h"
#include "engine/base/commands.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "pack/components.h"
#include "pack/listing.h"
#include "pack/names_in_code.h"
#include "pack/packer.h"
#include "pack/pictures.h"
#include "pack/players_file.h"
#include "pack/portraits.h"

#include <chrono>
#include <cstdio>
#include <filesystem>

extern const std::vector<pack::SourceFile> PackCode;

static int DrawFigures(engine::Arguments folders)
{
    if (folders.size() != 2) engine::Fail("pack figures CONTENT PICTURES");
    // Both drawing functions run as one job, and PackOne hands back its pictures by name instead
    // of filling an assets folder.
    const auto draw = [](pack::Job& job) {
        pack::DrawAllFigures(job);
        pack::DrawAllPictures(job);
    };
    for (const auto& [name, picture] : pack::PackOne(folders[0], draw)) {
        const std::string file = folders[1] + "/" + name;
        if (!engine::WriteFile(file, picture)) engine::Fail("{0} cannot be written", file);
        std::printf("%s\n", file.c_str());
    }
    return 0;
}

static int PackContent(engine::Arguments folders)
{
    if (folders.size() != 2 && folders.size() != 3) engine::Fail("pack CONTENT ASSETS [FILE]");
    const std::string &content = folders[0], &assets = folders[1];
    const bool isOneFile = folders.size() == 3;
    const auto began = std::chrono::steady_clock::now();
    const std::string components = pack::DescribeComponents(), tasks = pack::ListTasks(), names = pack::ListNames();
    std::vector<pack::SourceFile> packers = PackCode;
    // Pack gets these three texts about the game's code in the same list as the packers' source
    // files.
    packers.insert(packers.end(), {{"components", components}, {"tasks", tasks}, {"names", names}});
    pack::PackResult packed = pack::Pack(content, assets, pack::Rules, packers);
    const auto code = std::filesystem::path(content) / "../src/game"; // this folder may be missing
    if (std::filesystem::is_directory(code)) {
        // This has to run after Pack, because it compares the code with the assets folder that
        // Pack has just brought up to date.
        for (std::string& error : pack::CheckNamesInCode(code, assets)) packed.Errors.push_back(std::move(error));
    }
    // Test settings are an error only when the file for players is made; packing for development
    // accepts them.
    if (isOneFile) {
        for (const std::string& name : pack::ChangedTestSettings(assets))
            packed.Errors.push_back(name +
                                    ": players must not get this test setting; remove it from config/test.json");
    }
    for (const std::string& error : packed.Errors) std::fprintf(stderr, "%s\n", error.c_str());
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - began;
    // Nothing is printed when no job ran and nothing was removed, so a run without changes stays
    // silent.
    if (packed.Ran > 0 || packed.Removed > 0) {
        std::printf("Content: %d of %d packed, %d assets new, %d removed, %.2f s\n", packed.Ran, packed.Jobs,
                    packed.Written, packed.Removed, seconds.count());
    }
    if (!packed.Errors.empty())
        std::fprintf(stderr, "%zu error%s in the content\n", packed.Errors.size(),
                     packed.Errors.size() == 1 ? "" : "s");
    // With any error the file is not touched, so one from an earlier run stays as it was.
    if (packed.Errors.empty() && isOneFile) {
        engine::Assets mounted;
        mounted.Mount(assets);
        engine::PackFile::Write(folders[2], assets, mounted.List("Assets"));
    }
    return packed.Errors.empty() ? 0 : 1;
}

static constexpr engine::Command Commands[] = {
    {"assets", "CONTENT ASSETS [FILE]",
     "Makes the assets that the game loads from the files in the folder CONTENT. With FILE: also puts them into this "
     "file, which players get.\nThe word \"assets\" can be left out.",
     PackContent},
    {"figures", "CONTENT PICTURES", "Draws all figures, heroes, weapons, skills and items side by side.",
     DrawFigures},
    {"tasks", "", "Lists what behaviour trees can use, with all fields and their first values.",
     [](engine::Arguments) {
         // fputs prints the text as it is; printf would take a % in it for a format.
         std::fputs(pack::ListTasks().c_str(), stdout);
         return 0;
     }},
    {"unused", "", "Lists the classes that content/ could name but does not.",
     [](engine::Arguments) {
         // The path is relative, so this command must be started in the folder that contains
         // content/.
         std::fputs(pack::ListUnused("content").c_str(), stdout);
         return 0;
     }},
};

int main(int count, char** arguments)
try {
    std::vector<std::string> words(arguments + 1, arguments + count);
    // "pack content out" becomes "pack assets content out". A single word is left alone, so
    // "tasks" and "unused" work. A new command that takes arguments must be added to this
    // condition, or its name is taken for a folder.
    if (words.size() > 1 && words[0] != "assets" && words[0] != "figures") words.insert(words.begin(), "assets");
    return engine::RunCommand("pack", Commands, words);
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
