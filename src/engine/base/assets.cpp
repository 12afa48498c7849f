/*
 * Finds files in the mounted sources and turns them into shared, typed assets. Request returns the
 * known state for a name or creates one; an immediate request goes straight to Finish, others wait
 * in m_Pending and, if AssetReaders exists, are also queued there. Frame first runs an asset's
 * deferred calls within the time limit and then calls Finish, which stores the value and settles
 * the promise. The map, m_Pending and the handles share one AssetEntry, whose address is also the
 * key of the read job.
 */
#include "engine/base/assets.h"

#include "engine/base/asset_readers.h"
#include "engine/base/log.h"
#include "engine/base/mapped_file.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <set>

namespace engine {

namespace fs = std::filesystem;

namespace {
// Passes the bytes of a file to `visit` without copying them. False: no mounted folder or pack file contains it.
template <class Sources, class Visit>
bool VisitBytes(const Sources& sources, const std::string& name, Visit visit)
{
    // Two dots anywhere in the name count as not found, even in "a..b.txt".
    if (name.empty() || name.find("..") != name.npos) return false;
    // Backwards, so that the source mounted last wins.
    for (auto source = sources.rbegin(); source != sources.rend(); ++source) {
        if (source->Pack) {
            if (const auto bytes = source->Pack->Find(name)) {
                visit(*bytes);
                return true;
            }
            continue;
        }
        const fs::path file = fs::path(source->Folder) / name;
        std::error_code error;
        if (fs::is_regular_file(file, error)) {
            // The mapping ends with this statement, so `visit` must copy whatever it wants to
            // keep.
            visit(MappedFile(file).Bytes);
            return true;
        }
    }
    return false;
}

// Returns a job that reads an asset and can run in any thread. It keeps a copy of `sources`.
template <class Sources, class Reader>
AssetReaders::ReadFunction MakeReadJob(const Sources& sources, const std::string& name, Reader reader)
{
    // Captures by value, because the job may run after the caller has returned and while Mount
    // changes m_Sources. The copied pointers also keep the pack files alive.
    return [=] {
        std::shared_ptr<void> value;
        if (!VisitBytes(sources, name, [&](std::string_view bytes) { value = reader(name, bytes); }))
            Fail("the file is missing");
        return value;
    };
}

using std::chrono::steady_clock;
// maximum per frame for functions given to FinishOnGameThread
constexpr std::chrono::milliseconds DeferredCallTime(2);

// Runs the calls that the asset's `Read` gave to FinishOnGameThread. False: stopped at `end`, the next frame
// continues.
bool RunDeferredCalls(AssetReaders::Result& result, steady_clock::time_point end)
{
    // The time is tested before a call, never during it. With 2 ms left and calls of 1.5 ms each,
    // two run and end at 3 ms; the third waits for the next frame. A result without calls is
    // complete even after `end`.
    while (result.Error.empty() && !result.DeferredCalls.empty()) {
        if (steady_clock::now() > end) return false;
        const std::function<void()> call = std::move(result.DeferredCalls.front());
        result.DeferredCalls.pop_front();
        try {
            call();
        } catch (const std::exception& error) {
            result.Error = error.what();
        }
    }
    return true;
}
}

std::shared_ptr<TextAsset> TextAsset::Read(const std::string&, std::string_view bytes)
{
    return std::make_shared<TextAsset>(TextAsset{std::string(bytes)});
}

void Assets::Mount(const std::string& path)
{
    std::error_code error;
    // Anything but a regular file is mounted as a folder, even a path that does not exist.
    const bool isPack = fs::is_regular_file(path, error);
    m_Sources.push_back({path, isPack ? std::make_shared<PackFile>(path) : nullptr});
}

std::optional<std::string> Assets::Bytes(const std::string& name) const
{
    std::optional<std::string> copy;
    try {
        VisitBytes(m_Sources, name, [&](std::string_view bytes) { copy = bytes; });
    } catch (const std::exception& error) {
        Fail("{0}: {1}", name, error.what());
    }
    return copy;
}

bool Assets::Has(const std::string& name) const
{
    const auto kept = m_Assets.find(name);
    if (kept != m_Assets.end() && kept->second.Entry->Value) return true;
    return std::any_of(m_Sources.begin(), m_Sources.end(), [&](const Source& source) {
        std::error_code error;
        return source.Pack ? source.Pack->Has(name) : fs::is_regular_file(fs::path(source.Folder) / name, error);
    });
}

std::vector<std::string> Assets::List(std::string_view folder) const
{
    // The set sorts the names and lists a file once if several sources contain it.
    std::set<std::string> names;
    for (const auto& [root, pack] : m_Sources) {
        if (pack) {
            for (std::string& name : pack->List(folder)) names.insert(std::move(name));
            continue;
        }
        // With `error`, a source that lacks this folder adds no names instead of throwing.
        std::error_code error;
        for (const auto& entry : fs::recursive_directory_iterator(fs::path(root) / folder, error)) {
            // Removes the mounted folder from the path: with root "data", "data/Assets/a.txt"
            // becomes "Assets/a.txt".
            if (entry.is_regular_file()) names.insert(entry.path().lexically_relative(root).generic_string());
        }
    }
    return {names.begin(), names.end()};
}

Assets::AssetState Assets::Request(const std::string& name, std::type_index type, Reader read, int priority,
                                   bool isImmediate)
{
    const auto found = m_Assets.find(name);
    if (found != m_Assets.end() && found->second.Type != type) {
        // The caller gets a separate, empty entry. Sharing the existing one would make
        // Asset<T>::Get cast the value to the wrong type.
        const AssetState wrong{std::make_shared<detail::AssetEntry>(), type, read, {}, 0};
        Log(Level::Error, "asset {0}: already loaded as another type, not loaded again", name);
        wrong.Promise.Fail(name + ": already loaded as another type");
        return wrong;
    }
    // A failed asset is requested again with a new entry; older handles keep the failed one.
    // Otherwise the known state is returned, and the new `priority` has no effect.
    if (found != m_Assets.end() && !found->second.Promise.Loading().IsFailed()) {
        // The copy in m_Pending stays there until Frame finds its promise set and drops it.
        if (isImmediate && !found->second.Promise.IsSet()) Finish(found->second);
        return found->second;
    }
    const AssetState asset{
        std::make_shared<detail::AssetEntry>(detail::AssetEntry{name, nullptr}), type, read, {}, priority};
    m_Assets.insert_or_assign(name, asset);
    if (isImmediate) {
        Finish(asset);
    } else {
        // This copy also keeps the entry alive while its job is queued, so that no other entry can
        // get the same address and thus the same key.
        m_Pending.push_back(asset);
        if (engine::Has<AssetReaders>())
            The<AssetReaders>().Add(asset.Entry.get(), priority, MakeReadJob(m_Sources, name, read));
    }
    return asset;
}

void Assets::Finish(const AssetState& asset)
{
    const std::string& name = asset.Entry->Name;
    const AssetReaders::ReadFunction read = MakeReadJob(m_Sources, name, asset.Read);
    AssetReaders::Result result =
        engine::Has<AssetReaders>() ? The<AssetReaders>().Finish(asset.Entry.get(), read) : AssetReaders::Run(read);
    // No time limit here: the asset must be complete on return. Calls that Frame has already run
    // are no longer in the list, so this matters for immediate loads and for reads without
    // AssetReaders.
    RunDeferredCalls(result, steady_clock::time_point::max());
    if (result.Error.empty()) {
        // The value comes before Succeed, so that it is available as soon as the promise is set.
        asset.Entry->Value = std::move(result.Value);
        asset.Promise.Succeed();
    } else {
        LogOnce(Level::Error, "{0}: {1}", name, result.Error);
        asset.Promise.Fail(name + ": " + result.Error);
    }
}

void Assets::Frame()
{
    std::vector<AssetState> pending;
    // Finishing an asset can request others. Those go into the emptied m_Pending and wait for the
    // next frame, while this loop goes through its own list.
    std::swap(pending, m_Pending);
    std::stable_sort(pending.begin(), pending.end(),
                     [](const AssetState& a, const AssetState& b) { return a.Priority > b.Priority; });
    // One limit for all assets of the frame together.
    const auto end = steady_clock::now() + DeferredCallTime;
    for (const AssetState& asset : pending) {
        if (asset.Promise.IsSet()) continue;
        if (engine::Has<AssetReaders>()) {
            AssetReaders::Result* result = The<AssetReaders>().Find(asset.Entry.get());
            // The calls run on the result inside the job, so progress and errors last until a
            // later frame; Finish then takes that same result.
            if (!result || !RunDeferredCalls(*result, end)) {
                m_Pending.push_back(asset);
                continue;
            }
        }
        Finish(asset);
    }
}

void Assets::ReleaseUnused()
{
    // A count of 1 means that only this map holds the entry. The asset is then read again at its
    // next request.
    std::erase_if(m_Assets, [](const auto& entry) {
        return entry.second.Promise.IsSet() && entry.second.Entry.use_count() == 1;
    });
}

}
