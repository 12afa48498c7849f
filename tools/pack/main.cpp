#include "engine/base/assets.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "pack/components.h"
#include "pack/frame.h"
#include "pack/listing.h"
#include "pack/named.h"
#include "pack/pictures.h"
#include "pack/players_file.h"
#include "pack/portraits.h"

#include <chrono>
#include <cstdio>
#include <filesystem>

extern const std::vector<pack::SourceFile> PackCode;

// pack CONTENT ASSETS             makes the assets that the game loads from what people write
// pack CONTENT ASSETS FILE        and puts them into one file, as players get it
// pack figures CONTENT PICTURES   draws all figures side by side, in colour and as shapes, and whatever is collected
// pack tasks                      lists what a tree can use, with its fields and their first values
// pack unused                     lists the classes that content/ could name, and does not
int main(int count, char** arguments)
{
    const std::string_view word = count == 2 ? arguments[1] : "";
    if (word == "tasks") return std::fputs(pack::ListTasks().c_str(), stdout), 0;
    if (word == "unused") return std::fputs(pack::ListUnused("content").c_str(), stdout), 0;
    if (count != 3 && count != 4) {
        std::fprintf(stderr,
                     "pack CONTENT ASSETS [FILE], pack figures CONTENT PICTURES, pack tasks, or pack unused\n");
        return 2;
    }
    try {
        if (count == 4 && arguments[1] == std::string_view("figures")) {
            const auto draw = [](pack::Job& job) { pack::DrawAllFigures(job), pack::DrawAllPictures(job); };
            for (const auto& [name, picture] : pack::PackOne(arguments[2], draw)) {
                const std::string file = std::string(arguments[3]) + "/" + name;
                if (!engine::WriteFile(file, picture)) engine::Fail("{0} cannot be written", file);
                std::printf("%s\n", file.c_str());
            }
            return 0;
        }
        const auto began = std::chrono::steady_clock::now();
        const std::string components = pack::DescribeComponents(), tasks = pack::ListTasks(), names = pack::ListNames();
        std::vector<pack::SourceFile> packers = PackCode;
        packers.insert(packers.end(), {{"components", components}, {"tasks", tasks}, {"names", names}});
        pack::Packed packed = pack::Pack(arguments[1], arguments[2], pack::Rules, packers);
        const auto code =
            std::filesystem::path(arguments[1]) / "../src/game"; // not there where only content is written
        if (std::filesystem::is_directory(code)) {
            for (std::string& error : pack::CheckNamed(code, arguments[2])) packed.Errors.push_back(std::move(error));
        }
        if (count == 4) {
            for (const std::string& name : pack::SwitchesLeftOn(arguments[2]))
                packed.Errors.push_back(name + " is switched on in config/test.json: players must not get it");
        }
        for (const std::string& error : packed.Errors) std::fprintf(stderr, "%s\n", error.c_str());
        const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - began;
        if (packed.Ran > 0 || packed.Removed > 0) {
            std::printf("Content: %d of %d packed, %d assets new, %d removed, %.2f s\n", packed.Ran, packed.Jobs,
                        packed.Written, packed.Removed, seconds.count());
        }
        if (!packed.Errors.empty()) std::fprintf(stderr, "%zu mistakes in the content\n", packed.Errors.size());
        if (packed.Errors.empty() && count == 4) {
            engine::Assets assets;
            assets.Mount(arguments[2]);
            engine::PackFile::Write(arguments[3], arguments[2], assets.List("Assets"));
        }
        return packed.Errors.empty() ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
