/*
 * Runs the engine in this process without a window until the menu is open, then lets Readers
 * collect undamaged sample files and a function to read them for each format. FeedFor reads the
 * samples as they are, then takes damaged copies from Damage until its time is over. Both go
 * through Feed, which keeps the bytes in CurrentFile, sets an alarm and compares the memory use
 * with the limit. The replaced operators new and delete do the counting. After a crash, hang or
 * excess of memory, SaveCurrentFile writes the bytes to disk and the process ends.
 */
#include "engine/app/app.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/assets.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/pack_file.h"
#include "engine/draw/context.h"
#include "engine/gui/package.h"
#include "engine/gui/pictures.h"
#include "engine/motion/controller.h"
#include "engine/motion/model.h"
#include "engine/sound/sounds.h"
#include "engine/trees/tree.h"
#include "engine/world/nav_mesh.h"
#include "engine/world/template.h"
#include "game/battle/enemies/baked_clips.h"
#include "game/data/sceneconfig/scene_config_component.h"
#include "game/dev/player.h"
#include "game/dev/sample_player.h"
#include "game/run/procedures.h"
#include "game/save/records/activity_records.h"
#include "game/save/records/hero_records.h"
#include "game/save/records/mall_records.h"
#include "game/save/records/progress_records.h"
#include "game/save/saved_module.h"
#include "game/scene/scene_presets.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <malloc.h>
#include <new>
#include <random>
#include <unistd.h>

// Gives damaged copies of real files to every reader, for some seconds each: fuzz [seconds] [reader]. A reader may
// reject a file with an exception. It must not crash, hang, or use much more memory than the size of the file. Files
// that cause a fault are stored in build/fuzz.
using namespace engine;

namespace fs = std::filesystem;

namespace {

// A file may use the fixed part plus 100 times its size: for 10,000 bytes this is 1,048,576 +
// 1,000,000 bytes. The fixed part keeps tiny files from failing because of ordinary tables and
// buffers.
constexpr size_t MaxMemory = 1 << 20, MaxMemoryPerByte = 100;
constexpr unsigned MaxSeconds = 10; // time limit for one file, with sanitizers on a busy machine

// Both are zero before any constructor runs, so allocations of other global objects are counted
// correctly. Feed sets the peak back before each file.
size_t UsedMemory, PeakMemory;

// Counts what malloc really reserved, not what was asked for, because FreeCounted can find out the
// same number from the pointer alone.
void* AllocateCounted(size_t size)
{
    // A request of 4 GiB or more fails at once. A reader that believes a damaged length then gets
    // bad_alloc, which Feed treats as too much memory, and the machine does not have to provide
    // it.
    void* memory = size < size_t(1) << 32 ? std::malloc(size) : nullptr;
    if (!memory) throw std::bad_alloc();
    UsedMemory += malloc_usable_size(memory);
    PeakMemory = std::max(PeakMemory, UsedMemory);
    return memory;
}

void FreeCounted(void* memory)
{
    // The minimum keeps the unsigned counter from wrapping around below zero. For a null pointer
    // the usable size is 0 and free does nothing.
    UsedMemory -= std::min(UsedMemory, malloc_usable_size(memory));
    std::free(memory);
}

}

// The standard array forms of new and delete call these functions, so arrays are counted too. The
// forms for special alignment are not replaced and stay uncounted.
void* operator new(size_t size) { return AllocateCounted(size); }
void* operator new(size_t size, const std::nothrow_t&) noexcept
{
    try {
        return AllocateCounted(size);
    } catch (const std::bad_alloc&) {
        return nullptr;
    }
}
void operator delete(void* memory) noexcept { FreeCounted(memory); }
void operator delete(void* memory, size_t) noexcept { FreeCounted(memory); }

// Weak, so the program also links without a sanitizer. The address is then null, and main tests it
// before the call.
extern "C" void __sanitizer_set_death_callback(void (*)()) __attribute__((weak));

namespace {

// One file format under test. Read reports a rejected file by an exception and has no result, and
// Samples holds the contents of undamaged files, not their names.
struct Reader {
    // Also the name of the stored file in build/fuzz and the value of the second argument that
    // selects this reader.
    std::string Name;
    std::vector<std::string> Samples;
    std::function<void(const std::string&)> Read;
    bool MayRefuse = false; // true: the reader may reject sample files, because some have another format
};

std::string CurrentFile, CurrentReader; // current file and reader, for the report after a fault
// Set by FeedFor and by Damage::Next before each file. The function of RowReader uses it to choose
// the table for the bytes.
size_t Sample;                          // index of the sample file

// Stores the bytes under the reader's name, so a later fault of the same reader replaces the file.
// The message is printed even if the file cannot be opened.
void SaveCurrentFile()
{
    fs::create_directories("build/fuzz");
    const std::string file = "build/fuzz/" + CurrentReader + ".bad";
    if (std::FILE* out = std::fopen(file.c_str(), "wb")) {
        std::fwrite(CurrentFile.data(), 1, CurrentFile.size(), out);
        std::fclose(out);
    }
    std::fprintf(stderr, "%s failed with %s\n", CurrentReader.c_str(), file.c_str());
}

// Handles the alarm of Feed as well as crashes, and tells them apart by the signal.
void OnSignal(int signal)
{
    std::fprintf(stderr, signal == SIGALRM ? "%s hangs\n" : "%s crashed\n", CurrentReader.c_str());
    SaveCurrentFile();
    // Leaves without destructors and exit handlers, which could crash or hang again in the broken
    // state.
    std::_Exit(1);
}

// Makes damaged copies of the samples. It keeps a reference to the list, so the list must live
// longer, and it must not be empty; FeedFor checks this before.
class Damage {
public:
    explicit Damage(const std::vector<std::string>& samples) : m_Samples(samples) {}

    std::string Next()
    {
        std::string bytes = m_Samples[Sample = RandomBelow(m_Samples.size())];
        // One to four changes on top of each other, so later ones can hit what earlier ones
        // inserted.
        for (size_t count = RandomBelow(4) + 1; count > 0; --count) DamageOnce(bytes);
        return bytes;
    }

private:
    // The case of 0 avoids a division by zero, for example when another file in the list is empty.
    size_t RandomBelow(size_t end) { return end == 0 ? 0 : m_Random() % end; }
    const std::string& PickRandom(const std::vector<std::string>& list) { return list[RandomBelow(list.size())]; }

    void DamageOnce(std::string& bytes)
    {
        // Pieces with a meaning in JSON, XML, tables or texts, and values at the edge of what
        // readers accept: 1e999 is too large for a double, and the row of nines for 64 bits. The
        // zero byte needs an explicit length, because a plain literal would end before it.
        static const std::vector<std::string> words = {"{",
                                                       "}",
                                                       "[",
                                                       "]",
                                                       "\"",
                                                       "\\u",
                                                       "\\uD800",
                                                       "<",
                                                       "/>",
                                                       "&",
                                                       "&#0;",
                                                       ",",
                                                       ":",
                                                       "\t",
                                                       "\n",
                                                       "-",
                                                       "1e999",
                                                       "null",
                                                       "true",
                                                       "99999999999999999999",
                                                       "-1",
                                                       "0",
                                                       "NaN",
                                                       std::string("\0", 1),
                                                       "\xFF\xFF\xFF\xFF\x0F",
                                                       "\xFF\xFF\xFF\x7F",
                                                       "\xC0",
                                                       "{0}",
                                                       "%",
                                                       "$",
                                                       "../"};
        // The position may be the end of the file, where inserting is still possible. The length
        // is at most 64 and never passes the end: at position 90 of 100 bytes it is 0 to 10.
        const size_t at = RandomBelow(bytes.size() + 1),
                     length = RandomBelow(std::min<size_t>(bytes.size() - at, 64) + 1);
        switch (RandomBelow(9)) {
        case 0: bytes.resize(at); break;
        case 1: bytes.erase(at, length); break;
        case 2: bytes.insert(at, bytes.substr(at, length)); break;
        case 3: bytes.insert(at, PickRandom(words)); break;
        case 4: bytes.replace(at, length, PickRandom(words)); break;
        case 5: { // replace the rest by bytes of another file
            const std::string& other = PickRandom(m_Samples);
            // Half of the time the other file continues at the same position, so fields at fixed
            // places still line up. The minimum is needed because substr throws for a position
            // behind the end; a shorter file then adds nothing.
            bytes = bytes.substr(0, at) +
                    other.substr(std::min(other.size(), RandomBelow(2) ? at : RandomBelow(other.size())));
            break;
        }
        case 6: { // replace four bytes by an extreme number
            static constexpr uint32_t numbers[] = {0,          1,       0x7FFFFFFF, 0x80000000,
                                                   0xFFFFFFFF, 0x10000, 0x3FFFFFFF, 255};
            if (bytes.size() < 4) break;
            // The last possible start is size - 4, so the number always fits. memcpy works at any
            // address, aligned or not.
            std::memcpy(&bytes[RandomBelow(bytes.size() - 3)], &numbers[RandomBelow(8)], 4);
            break;
        }
        case 7:
            // Unlike the insertions above, this needs an existing byte, so nothing happens at the
            // end of the file.
            if (at < bytes.size()) bytes[at] = char(RandomBelow(256));
            break;
        case 8:
            // Flips a single bit. The shift is done before the xor: bit 3 turns 0x41 into 0x49.
            if (at < bytes.size()) bytes[at] = char(bytes[at] ^ 1 << RandomBelow(8));
            break;
        }
    }

    const std::vector<std::string>& m_Samples;
    // A fixed seed gives the same sequence of damaged files in each run with the same samples; a
    // longer run only continues it.
    std::mt19937_64 m_Random{1};
};

// Reads one file under the limits of time and memory, and returns false if the reader rejected it.
// Does not return if a limit is broken.
bool Feed(const Reader& reader, std::string bytes)
{
    CurrentFile = std::move(bytes);
    CurrentReader = reader.Name;
    // Comes after the bytes are stored, so the memory of the file itself does not count for the
    // reader.
    const size_t before = PeakMemory = UsedMemory;
    alarm(MaxSeconds);
    bool isRead = true;
    try {
        reader.Read(CurrentFile);
    } catch (const std::bad_alloc&) {
        PeakMemory = size_t(-1);
    } catch (const std::exception&) {
        isRead = false;
    }
    alarm(0);
    if (PeakMemory - before > MaxMemory + MaxMemoryPerByte * CurrentFile.size()) {
        std::fprintf(stderr, "%s took %zu bytes for a file of %zu\n", CurrentReader.c_str(), PeakMemory - before,
                     CurrentFile.size());
        SaveCurrentFile();
        std::exit(1);
    }
    return isRead;
}

// Gives the damaged text out as the package Fed and takes other packages from the real assets, so
// that references to them still work. Refers to the text without a copy, so the text must outlive
// it.
struct OnePackage : gui::PackageSource {
    explicit OnePackage(const std::string& text) : Text(text) {}
    std::optional<std::string> Read(const std::string& package) override
    {
        if (package == "Fed") return Text;
        return The<Assets>().Bytes("Assets/GameMain/UI/" + package + ".xml");
    }
    const std::string& Text;
};

// Returns the contents of files in the folder whose names have this ending, at most the 40
// smallest. If nothing fits, the list is empty, and FeedFor stops the program with an error.
std::vector<std::string> Files(const std::string& folder, const std::string& end)
{
    std::vector<std::string> files;
    for (const std::string& name : The<Assets>().List("Assets/GameMain/" + folder)) {
        if (name.ends_with(end)) files.push_back(*The<Assets>().Bytes(name));
    }
    // Prefers small files: they reach as much code, and many more can be read per minute.
    std::sort(files.begin(), files.end(), [](const auto& a, const auto& b) { return a.size() < b.size(); });
    if (files.size() > 40) files.resize(40);
    return files;
}

// Makes a reader for a class with a static Read that takes a name and the bytes. The object it
// returns is dropped at once, so only the reading is tested.
template <class T>
Reader AssetReader(const std::string& name, const std::string& folder, const std::string& end)
{
    return {name, Files(folder, end), [](const std::string& bytes) { T::Read("fed", bytes); }};
}

// Makes a reader for saved games. The samples are a new save of each type and the files that exist
// in the folder, converted with GetXorBytes so that the damage hits the JSON text itself.
template <class... Saved>
Reader SaveReader(const std::string& folder)
{
    Reader reader{"saves"};
    (reader.Samples.push_back(game::ModuleText(Saved{})), ...);
    for (const auto& file : fs::recursive_directory_iterator(folder)) {
        if (const auto bytes = file.is_regular_file() ? ReadFile(file.path().string()) : std::nullopt)
            reader.Samples.push_back(game::GetXorBytes(*bytes));
    }
    reader.Read = [](const std::string& text) {
        // Each text is read as every one of the types, whichever it was written for. The save is
        // passed by value and so starts with its defaults.
        const auto read = [&]<class S>(S save) {
            std::vector<Problem> problems;
            try {
                game::ReadModule(text, save);
            } catch (const std::exception&) {
                // The second attempt is the path for saves that do not fit. An exception from here
                // goes on to Feed and counts as a rejection.
                ReadJson(text, save, FieldCheck::Loose, &problems); // reads the fields that are still valid
            }
        };
        (read(Saved{}), ...);
    };
    return reader;
}

// Returns a reader for the files of these tables. A file that the test has damaged is still read as rows of its own
// table.
Reader RowReader(const std::string& name, const std::vector<std::string>& tables,
                 void (Tables::*read)(const std::string&, std::string_view),
                 const std::function<std::string(const std::string&)>& file)
{
    Reader reader{name};
    // Samples gets the same order as the list of tables, so that one index fits both.
    for (const std::string& table : tables) reader.Samples.push_back(file(table));
    reader.Read = [tables, read](const std::string& bytes) {
        // A new object for each file, so rows of earlier files neither stay in memory nor clash
        // with the new ones. It borrows only the Classes of the app's tables.
        Tables fresh;
        fresh.Classes = The<Tables>().Classes;
        (fresh.*read)(tables[Sample], bytes);
    };
    return reader;
}

// Builds the list of readers. Assets and tables must already be loaded, because the samples come
// from them, and the folder must exist, because the test of the pack file writes into it.
std::vector<Reader> Readers(const std::string& players)
{
    using namespace game;
    std::vector<Reader> readers;
    Reader json{"json"};
    for (const char* end : {".json", ".style", ".tree", ".object"}) {
        for (std::string& file : Files("", end)) json.Samples.push_back(std::move(file));
    }
    json.Read = [](const std::string& text) { ParseJson(text); };
    readers.push_back(std::move(json));

    std::vector<std::string> tables, written;
    for (const std::string& name : The<Assets>().List("Assets/GameMain/Configs/DataTables")) {
        const std::string table = fs::path(name).stem();
        // A file without a table known to the game is skipped.
        if (name.ends_with(".bytes") && The<Tables>().Find(table)) tables.push_back(table);
        if (fs::exists("content/tables/" + table + ".tsv")) written.push_back(table);
    }
    readers.push_back(RowReader("binary_rows", tables, &Tables::Read, [](const std::string& table) {
        return *The<Assets>().Bytes("Assets/GameMain/Configs/DataTables/" + table + ".bytes");
    }));
    readers.push_back(RowReader("text_rows", written, &Tables::ReadText, [](const std::string& table) {
        return *ReadFile("content/tables/" + table + ".tsv");
    }));
    readers.push_back({"texts",
                       {*The<Assets>().Bytes("Assets/GameMain/Configs/DataTables/Localization.bytes")},
                       [](const std::string& bytes) { engine::Texts().Read(bytes); }});

    // Problems that the check reports through the function are ignored. Only exceptions count as a
    // rejection.
    Reader packages{"packages", Files("UI", ".xml"), [](const std::string& text) {
                        OnePackage source(text);
                        gui::Packages(source, [](const gui::FileLocation&, const std::string&) {}).Check("Fed");
                    }};
    readers.push_back(std::move(packages));
    readers.push_back({"pictures", Files("UI", ".pics"), [](const std::string& bytes) {
                           const auto sheet = gui::PictureSheet::Read("fed", bytes);
                           // The sheet holds its pages as undecoded bytes, so damage inside a page
                           // would not reach the picture reader without this loop.
                           for (const std::string& page : sheet->Pages) Picture::Read(page);
                       }});
    readers.push_back(AssetReader<SoundAsset>("sounds", "Sounds", ".ogg"));
    readers.push_back(AssetReader<ModelData>("models", "Models", ".model"));
    readers.push_back(AssetReader<Controller>("controllers", "Models", ".controller"));
    readers.push_back(AssetReader<BakedModel>("baked_clips", "Animations", ".bytes"));
    readers.push_back(AssetReader<TreeAsset>("trees", "Trees", ".tree"));
    readers.push_back(AssetReader<NavMesh>("walks", "Scenes", ".walk"));
    readers.push_back(AssetReader<IStyleScene>("styles", "Scenes", ".style"));
    readers.back().MayRefuse = true; // the folder also contains files in other formats: weathers and cameras
    readers.push_back(
        AssetReader<ChapterModeSceneConfigInfo>("battles", "Configs/SceneConfig/ChapterMode", ".asset"));
    Reader scenes = AssetReader<Template>("scenes", "", ".scene");
    for (std::string& file : Files("", ".object")) scenes.Samples.push_back(std::move(file));
    readers.push_back(std::move(scenes));

    const std::string packed = players + "/fed.pack";
    PackFile::Write(packed, "content", {"README.md", "tables/Item.tsv", "tables/Plot.tsv"});
    readers.push_back({"pack", {*ReadFile(packed)}, [packed](const std::string& bytes) {
                           // PackFile takes a path, so the bytes must go to disk first. The stream
                           // is a temporary object and closes at the end of the statement, before
                           // the file is opened again.
                           std::ofstream(packed, std::ios::binary) << bytes;
                           const PackFile file(packed);
                           // Looks up each listed entry, so damaged positions and sizes are used
                           // and not just listed.
                           for (const std::string& name : file.List("")) file.Find(name);
                       }});
    // The sample is in memory by now. The file must be gone before the next reader collects its
    // samples, because it takes all files in this folder for saved games.
    fs::remove(packed);
    readers.push_back(
        SaveReader<ChapterSave, ItemSave, PlayerSave, NewRoleSave, MonsterManualSave, NewGuideSave>(players));
    return readers;
}

// Tests one reader. With 0 seconds it still reads the undamaged samples.
void FeedFor(double seconds, const Reader& reader)
{
    if (reader.Samples.empty()) Fail("{0}: there is no file to damage", reader.Name);
    // A reader that rejects valid files would make the rest of the test worthless, so each sample
    // is read unchanged first. The limits of Feed apply here too.
    for (Sample = 0; Sample < reader.Samples.size(); ++Sample) {
        if (!Feed(reader, reader.Samples[Sample]) && !reader.MayRefuse)
            Fail("{0}: rejects the undamaged file {1}", reader.Name, Sample);
    }
    const auto since = std::chrono::steady_clock::now();
    Damage damage(reader.Samples);
    int64_t fed = 0, read = 0;
    // The time is checked between files, so the last file may run past the end.
    while (std::chrono::steady_clock::now() - since < std::chrono::duration<double>(seconds)) {
        std::string bytes = damage.Next();
        read += Feed(reader, std::move(bytes));
        ++fed;
    }
    std::printf("%-12s %8ld fed, %8ld of them read\n", reader.Name.c_str(), long(fed), long(read));
    // OnSignal leaves without flushing, so lines still in the buffer would be lost if a later
    // reader crashed.
    std::fflush(stdout);
}

}

int main(int count, char** arguments)
try {
    // The process number gives each run its own folder, so several can run at the same time.
    const std::string players =
        (fs::temp_directory_path() / ("cinderhold-fuzz-" + std::to_string(getpid()))).string();
    ListenToLog([](const LogLine&) {});
    // Must be set before the device is opened. The dummy driver needs no sound hardware.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Sounds::OpenDevice(); // sounds are only decoded with an open device
    int result = 0;
    {
        // The app lives in a block of its own, so it is destroyed before its data folder is
        // deleted below.
        App app({.HasWindow = false,
                 .Seed = 1,
                 .DataFolder = players,
                 .Content = {"build/assets"},
                 .Begin = game::BeginUnguided});
        // Ends as well when Frame returns false.
        while (!app.Procedures().IsIn<game::ProcedureMenu>() && app.Frame(1 / 60.f)) {}

        // Must come before the first file: without a handler, the alarm would end the process with
        // no report and no stored file.
        for (const int signal : {SIGALRM, SIGSEGV, SIGABRT, SIGFPE}) std::signal(signal, OnSignal);
        // A sanitizer can end the process without one of these signals, so it gets its own way to
        // store the file.
        if (__sanitizer_set_death_callback) __sanitizer_set_death_callback(SaveCurrentFile);
        const double seconds = count > 1 ? ToFloat(arguments[1]) : 60;
        for (const Reader& reader : Readers(players)) {
            // Without a second argument all readers run one after the other, each for the full
            // time.
            if (count < 3 || reader.Name == arguments[2]) FeedFor(seconds, reader);
        }
    }
    fs::remove_all(players);
    return result;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
