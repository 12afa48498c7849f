/*
 * Turns content files into assets and repeats just the work whose input has changed. PlanJobs
 * makes jobs from the rules, and the list of the last run tells what each job asked for and
 * produced. Pack runs outdated jobs in parallel, each collecting its results in its own JobRun in
 * memory. Then a single thread merges them in the order of the plan, marks the affected assets as
 * unfinished, writes and removes files, and saves the new list last. This order lets the next run
 * recover from an interruption.
 */
#include "pack/packer.h"

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/text.h"
#include "pack/unreadable.h"

#include <algorithm>
#include <atomic>
#include <fcntl.h>
#include <fstream>
#include <map>
#include <memory>
#include <mutex>
#include <openssl/sha.h>
#include <set>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

namespace pack {

namespace fs = std::filesystem;
using engine::Fail, engine::ReadFile;

namespace {

// Names of assets are relative to this folder; the list and the lock lie in the assets folder
// itself.
constexpr const char* Root = "Assets/GameMain/";
constexpr const char* ListName = "packed.list";

// Keeps the first 12 bytes of the SHA-256 as 24 hex digits: the byte 167 is 10 * 16 + 7 and
// becomes "a7". The records store these texts, so another length would make all jobs run again.
std::string Hash(std::string_view bytes)
{
    unsigned char digest[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest);
    std::string text;
    for (int i = 0; i < 12; ++i) {
        text += "0123456789abcdef"[digest[i] >> 4];
        text += "0123456789abcdef"[digest[i] & 15];
    }
    return text;
}

// Writes a new file next to the old one, then replaces the old one. Unlike saves, assets may not be on the disk yet
// when the function returns: waiting would take too long for hundreds of files.
void WriteAsset(const fs::path& path, std::string_view bytes)
{
    fs::create_directories(path.parent_path());
    const fs::path newFile = path.string() + ".new";
    // Without flush, a full disk might show up after this test, and the rename would replace a
    // good file with a broken one.
    if (!(std::ofstream(newFile, std::ios::binary) << bytes).flush()) Fail("{0} cannot be written", newFile.string());
    fs::rename(newFile, path);
}

// The files in content/. Each file is read only once, even if several jobs need it.
class Sources {
public:
    // Takes the list of names once. A file that appears later does not exist for this run, so all
    // jobs see the same content.
    explicit Sources(const fs::path& content) : m_Content(content)
    {
        if (!fs::is_directory(content)) Fail("the folder {0} does not exist", content.string());
        for (const auto& entry : fs::recursive_directory_iterator(content)) {
            const std::string name = entry.path().lexically_relative(content).generic_string();
            const std::string file = entry.path().filename().string();
            if (entry.is_regular_file() && !file.starts_with('.') && !file.ends_with('~')) m_Names.insert(name);
        }
    }
    // Needs no lock, because the names do not change after the constructor.
    bool Has(const std::string& name) const { return m_Names.contains(name); }
    std::vector<std::string> List(const std::string& folder, std::string_view ending) const
    {
        std::vector<std::string> found;
        // The slash keeps "objects" from matching "objects2/a". Names with the same beginning are
        // neighbours in the sorted set, so the loop can stop at the first other one. Subfolders
        // are included.
        const std::string begin = folder.empty() ? "" : folder + "/";
        for (auto name = m_Names.lower_bound(begin); name != m_Names.end() && name->starts_with(begin); ++name) {
            if (name->ends_with(ending)) found.push_back(*name);
        }
        return found;
    }
    struct File {
        std::string Bytes, Hash;
    };
    const File& Read(const std::string& name) // the file must exist
    {
        // The lock is held while the file is read, so a second job that wants it waits instead of
        // reading it again. The returned reference stays valid without the lock, since a map does
        // not move its elements and nothing is erased.
        const std::lock_guard lock(m_Lock);
        const auto found = m_Files.find(name);
        if (found != m_Files.end()) return found->second;
        File file{ReadFile(m_Content / name).value_or(""), ""};
        file.Hash = Hash(file.Bytes);
        return m_Files.emplace(name, std::move(file)).first->second;
    }

private:
    fs::path m_Content;
    std::set<std::string> m_Names;
    std::mutex m_Lock;
    std::map<std::string, File> m_Files;
};

// Something in content/ that a job has used: the text of a file, whether a file exists, or the list of files in a
// folder. The job runs again when this has changed.
struct Dependency {
    // The letters are written to the list of records, so changing one makes old records useless.
    enum Kind : char { Read = 'r', Has = 'h', List = 'l' } Type;
    std::string Name, Ending;
    auto operator<=>(const Dependency&) const = default;
};

// Gives the current answer to what a job asked, as a text to compare with the recorded one. "no"
// cannot be mistaken for a hash, which has 24 digits. For a folder the names count, not the
// contents of the files.
std::string Evaluate(Sources& sources, const Dependency& dependency)
{
    if (dependency.Type == Dependency::Has) return sources.Has(dependency.Name) ? "yes" : "no";
    if (dependency.Type == Dependency::Read)
        return sources.Has(dependency.Name) ? sources.Read(dependency.Name).Hash : "no";
    std::string all;
    for (const std::string& name : sources.List(dependency.Name, dependency.Ending)) all += name + "\n";
    return Hash(all);
}

struct PackedAsset {
    std::string Hash; // "": being written
    int Size = 0;     // bytes
    bool operator==(const PackedAsset&) const = default;
};

// What is known about a job from its last run. Code is the checksum of the code behind its rule,
// so a changed rule runs its jobs again.
struct Record {
    bool HasSucceeded = false;
    std::string Code;
    std::map<Dependency, std::string> Dependencies;
    std::map<std::string, PackedAsset> Assets; // by asset name
};

// The file that keeps the records of all jobs. A line "job" begins a record, the lines after it belong to this job.
// Tabs separate the words of a line.
struct PackedList {
    std::map<std::string, Record> Jobs;

    void Read(const fs::path& path)
    {
        const std::string text = ReadFile(path).value_or("");
        // Since Write puts "end" last, a list that was cut off counts as no list, and all jobs run
        // again.
        if (!text.ends_with("\nend\n")) return; // the file with the records of all jobs is missing or incomplete
        Record* job = nullptr;
        for (const std::string_view line : engine::Split(text, '\n')) {
            const auto words = engine::Split(line, '\t');
            // A missing word is read as an empty text, so a short line does no harm.
            const auto word = [&](size_t i) { return i < words.size() ? std::string(words[i]) : std::string(); };
            if (words[0] == "job") {
                job = &Jobs[word(1)];
                job->HasSucceeded = word(2) == "good";
                job->Code = word(3);
            }
            if (!job) continue;
            if (words[0] == "asked") job->Dependencies[{Dependency::Kind(word(1)[0]), word(2), word(3)}] = word(4);
            // A size that cannot be read becomes -1, which fails the comparison with the file, and
            // the job runs again.
            if (words[0] == "asset") job->Assets[word(1)] = {word(2), engine::ReadNumber<int>(word(3)).value_or(-1)};
        }
    }
    // Nothing is escaped, so names must not contain tabs or line breaks. The maps are sorted, so
    // equal records give equal text.
    void Write(const fs::path& path) const
    {
        std::string text;
        for (const auto& [name, job] : Jobs) {
            text += "job\t" + name + (job.HasSucceeded ? "\tgood\t" : "\tbad\t") + job.Code + "\n";
            for (const auto& [dependency, result] : job.Dependencies) {
                text += std::string("asked\t") + char(dependency.Type) + "\t" + dependency.Name + "\t" +
                        dependency.Ending + "\t" + result + "\n";
            }
            for (const auto& [name, asset] : job.Assets)
                text += "asset\t" + name + "\t" + asset.Hash + "\t" + std::to_string(asset.Size) + "\n";
        }
        WriteAsset(path, text + "end\n");
    }
};

// The order of the members is the order of the messages: by file, then line, then text. Pack keeps
// mistakes in a set, so one that several jobs find is shown once.
struct Mistake {
    std::string File;
    int Line;
    std::string Text;
    auto operator<=>(const Mistake&) const = default;
    std::string Message() const { return File + (Line > 0 ? ":" + std::to_string(Line) : "") + " " + Text; }
};

// Records what a job asks and keeps what it makes; nothing reaches the disk here. One thread uses
// each object, so it needs no lock of its own.
class JobRun final : public Job {
public:
    JobRun(Sources& sources, std::string source) : m_Sources(sources), m_Source(std::move(source)) {}

    const std::string& Source() const override { return m_Source; }
    std::string Read(const std::string& file) override
    {
        AddDependency({Dependency::Read, file, ""});
        if (m_Sources.Has(file)) return m_Sources.Read(file).Bytes;
        Error(file, 0, "the file is missing");
        return "";
    }
    // The answer "no" is recorded too, so the job runs again once the file has been created.
    bool Has(const std::string& file) override { return AddDependency({Dependency::Has, file, ""}) == "yes"; }
    std::vector<std::string> List(const std::string& folder, std::string_view ending) override
    {
        AddDependency({Dependency::List, folder, std::string(ending)});
        return m_Sources.List(folder, ending);
    }
    void Write(const std::string& asset, std::string_view bytes) override
    {
        // emplace keeps the first bytes. The second attempt is a mistake, which makes the whole
        // job fail.
        if (!Assets.emplace(asset, bytes).second) Error(m_Source, 0, "this file makes the asset " + asset + " twice");
    }
    void Error(const std::string& file, int line, const std::string& text) override
    {
        Mistakes.push_back({file, line, text});
    }

    std::map<Dependency, std::string> Dependencies;
    std::map<std::string, std::string> Assets;
    std::vector<Mistake> Mistakes;

private:
    // Evaluates each question once per job; a repeated one gets the recorded answer.
    const std::string& AddDependency(const Dependency& dependency)
    {
        const auto found = Dependencies.find(dependency);
        return found != Dependencies.end() ? found->second
                                           : Dependencies[dependency] = Evaluate(m_Sources, dependency);
    }
    Sources& m_Sources;
    std::string m_Source;
};

// Points into the rules given to Pack, which must outlive the jobs.
struct PlannedJob {
    const pack::Rule* Rule;
    std::string Name, Source;
};

std::vector<PlannedJob> PlanJobs(const Sources& sources, std::span<const Rule> rules)
{
    std::vector<PlannedJob> jobs;
    for (const Rule& rule : rules) {
        const std::string folder = rule.Folder, ending = rule.Extension;
        const std::vector<std::string> files = sources.List(folder, ending);
        // A rule without an extension gets one job for its whole folder, and none if the folder
        // has no files. Other rules get a job per file.
        if (ending.empty()) {
            if (!files.empty()) jobs.push_back({&rule, folder + "/*", folder});
        } else {
            for (const std::string& file : files) jobs.push_back({&rule, file + "*" + ending, file});
        }
    }
    // Two rules can pack the same file, but each job needs a unique name.
    std::map<std::string, int> seen;
    for (PlannedJob& job : jobs) {
        // The first job with a name sees 0 and keeps it, the second gets a "1" at the end. The
        // name is the key of the job's record.
        if (const int times = seen[job.Name]++) job.Name += std::to_string(times);
    }
    return jobs;
}

class Lock { // waits until no other packer uses the folder
public:
    explicit Lock(const fs::path& assets) : m_File(open((assets / "packed.lock").c_str(), O_CREAT | O_RDWR, 0644))
    {
        if (m_File < 0 || flock(m_File, LOCK_EX) != 0) Fail("{0} cannot be written", assets.string());
    }
    // Closing the file releases the lock. The system also does this when the process dies, so a
    // "packed.lock" left behind blocks nobody.
    ~Lock() { close(m_File); }

private:
    int m_File;
};

std::string CodeChecksum(const Rule& rule, std::span<const SourceFile> code)
{
    // The words are beginnings of file names: "pack/ob" would cover "pack/objects.cpp" and
    // "pack/objects.h". The sums are joined in the order of `code`, so this order must stay the
    // same between runs.
    const auto wanted = engine::Split(rule.Sources, ' ');
    std::string all;
    for (const auto& [name, sum] : code) {
        const auto isIts = [name = name](std::string_view begin) { return name.starts_with(begin); };
        if (std::any_of(wanted.begin(), wanted.end(), isIts)) all += sum;
    }
    return Hash(all);
}

// Marks all assets that are about to change as unfinished. If this run is interrupted, the next one packs them again.
template <class F>
void WriteUnfinished(PackedList list, const PackedList& after, F isChanged, const fs::path& assets)
{
    bool isAny = false;
    // New assets are added to the old records, so that an interrupted run leaves no file unknown
    // to the list. insert does not replace entries that exist already.
    for (const auto& [name, job] : after.Jobs) list.Jobs[name].Assets.insert(job.Assets.begin(), job.Assets.end());
    for (auto& [name, job] : list.Jobs) {
        for (auto& [name, asset] : job.Assets) {
            if (isChanged(name)) {
                // An empty hash equals no real one, so the next run writes this asset again even
                // if its size happens to fit.
                asset.Hash.clear();
                job.HasSucceeded = false;
                isAny = true;
            }
        }
    }
    if (isAny) list.Write(assets / ListName);
}

// Each thread takes the next free index until none is left. The calling thread works too, so 3
// jobs on 8 cores start 2 more threads. `each` must not throw, since an exception that leaves a
// thread ends the program.
template <class F>
void RunInParallel(size_t count, F each)
{
    std::atomic<size_t> next = 0;
    const auto work = [&] {
        for (size_t i; (i = next++) < count;) each(i);
    };
    // Declared after `next` and `work`, so it is destroyed before them. The destructor joins the
    // threads, hence all calls are done when the function returns.
    std::vector<std::jthread> threads;
    const size_t wanted = std::min<size_t>(count, std::max(1u, std::thread::hardware_concurrency()));
    for (size_t i = 1; i < wanted; ++i) threads.emplace_back(work);
    work();
}

}

PackResult Pack(const fs::path& content, const fs::path& assets, std::span<const Rule> rules,
                std::span<const SourceFile> code)
{
    Sources sources(content);
    fs::create_directories(assets);
    // The lock comes before reading the list; otherwise another packer could change the list and
    // the assets in between.
    const Lock lock(assets);
    PackedList before, after;
    before.Read(assets / ListName);
    std::map<const Rule*, std::string> codes;
    for (const Rule& rule : rules) codes[&rule] = CodeChecksum(rule, code);

    // False if the file is missing or has another size, as after a power cut soon after packing.
    const auto isComplete = [&](const std::string& name, const PackedAsset& asset) {
        std::error_code error;
        const auto size = fs::file_size(assets / Root / name, error);
        return !error && int(size) == asset.Size;
    };
    const auto isCurrent = [&](const Record& record, const Rule* rule) {
        // The cheap comparisons come first. Dependencies may need files to be read and hashed,
        // which is skipped if the job has to run anyway.
        return record.HasSucceeded && record.Code == codes.at(rule) &&
               std::all_of(record.Dependencies.begin(), record.Dependencies.end(),
                           [&](const auto& dependency) {
                               return Evaluate(sources, dependency.first) == dependency.second;
                           }) &&
               std::all_of(record.Assets.begin(), record.Assets.end(),
                           [&](const auto& asset) { return isComplete(asset.first, asset.second); });
    };

    const std::vector<PlannedJob> jobs = PlanJobs(sources, rules);
    std::vector<std::unique_ptr<JobRun>> runs(jobs.size());
    // Each call writes to its own place in `runs`, and `before` and `codes` are just read, so no
    // lock is needed.
    RunInParallel(jobs.size(), [&](size_t i) {
        auto run = std::make_unique<JobRun>(sources, jobs[i].Source);
        try {
            const auto known = before.Jobs.find(jobs[i].Name);
            // Leaves runs[i] empty, which means below that the job was up to date.
            if (known != before.Jobs.end() && isCurrent(known->second, jobs[i].Rule)) return;
            jobs[i].Rule->Pack(*run);
        } catch (const Unreadable& error) {
            // This error brings its own file, as the wrong text may be in a file that the source
            // includes. A JsonError has just a line and is attributed to the source.
            run->Error(error.File, error.Line, error.what());
        } catch (const engine::JsonError& error) {
            run->Error(jobs[i].Source, error.Line, error.what());
        } catch (const std::exception& error) { // the job failed, for example because it could not read a file
            run->Error(jobs[i].Source, 0, error.what());
        }
        runs[i] = std::move(run);
    });

    PackResult result;
    result.Jobs = int(jobs.size());
    // The views point into the assets of `runs`, which must therefore stay alive and unchanged
    // until the files are written.
    std::map<std::string, std::string_view> written; // new or changed assets
    std::map<std::string, PackedAsset> packed;       // assets from earlier runs, by name
    for (const auto& [name, job] : before.Jobs) packed.insert(job.Assets.begin(), job.Assets.end());
    std::set<Mistake> mistakes;
    // Maps each asset to the source that makes it. An asset missing here at the end has no maker
    // any more and is removed.
    std::map<std::string, std::string> makers;
    for (size_t i = 0; i < jobs.size(); ++i) {
        const auto& [rule, name, source] = jobs[i];
        Record& record = after.Jobs[name];
        // A job that ran without mistakes gets a new record. One that failed or did not run keeps
        // its old record, if there is one.
        if (runs[i] && runs[i]->Mistakes.empty()) {
            record.Dependencies = std::move(runs[i]->Dependencies);
            for (const auto& [asset, bytes] : runs[i]->Assets)
                record.Assets[asset] = {Hash(bytes), int(bytes.size())};
        } else if (const auto known = before.Jobs.find(name); known != before.Jobs.end()) {
            record = known->second; // keep the assets made before the file had errors
        }
        // Overrides the copied value: a failed job is tried again next time, even if nothing has
        // changed.
        record.HasSucceeded = !runs[i] || runs[i]->Mistakes.empty();
        record.Code = codes[rule];
        if (runs[i]) {
            ++result.Ran;
            mistakes.insert(runs[i]->Mistakes.begin(), runs[i]->Mistakes.end());
        }
        for (const auto& [asset, unused] : record.Assets) {
            const auto [maker, isNew] = makers.emplace(asset, source);
            if (isNew) continue;
            mistakes.insert(
                {source, 0, engine::Format("makes the asset {0}, but {1} makes it too", asset, maker->second)});
            // The first job in the plan keeps the asset. The second counts as failed, so none of
            // its assets are written in this run.
            record.HasSucceeded = false;
        }
        if (!runs[i] || !record.HasSucceeded) continue;
        for (const auto& [asset, bytes] : runs[i]->Assets) {
            const auto known = packed.find(asset);
            // Compares with the earlier assets of all jobs, so a job that ran but made the same
            // bytes writes nothing. isComplete is asked just if the asset was found, which keeps
            // `known` valid there.
            const bool isSame = known != packed.end() && known->second == record.Assets[asset];
            if (!isSame || !isComplete(asset, known->second)) written[asset] = bytes;
        }
    }

    const auto isChanged = [&](const std::string& asset) {
        return written.contains(asset) || !makers.contains(asset);
    };
    // Must come before the first asset is written or removed, or an interruption would leave a
    // list that still calls the old state good.
    WriteUnfinished(before, after, isChanged, assets);
    for (const auto& [asset, bytes] : written) WriteAsset(assets / Root / asset, bytes);
    result.Written = int(written.size());
    for (const auto& [name, asset] : packed) {
        if (makers.contains(name)) continue;
        std::error_code error;
        // A file that is already gone is no error and is not counted.
        if (fs::remove(assets / Root / name, error)) ++result.Removed;
    }
    // Replaces the list with unfinished marks, so it must wait until all assets are in place. If
    // no job ran and nothing was removed, the old list still holds.
    if (result.Ran > 0 || result.Removed > 0) after.Write(assets / ListName);
    for (const Mistake& mistake : mistakes) result.Errors.push_back(mistake.Message());
    return result;
}

// Runs one function on the content and returns its assets in memory, without lock, records or
// written files. The first mistake becomes an exception.
std::map<std::string, std::string> PackOne(const fs::path& content, void (*pack)(Job&))
{
    Sources sources(content);
    JobRun run(sources, "");
    pack(run);
    if (!run.Mistakes.empty()) Fail("{0}", run.Mistakes.front().Message());
    return std::move(run.Assets);
}

}
