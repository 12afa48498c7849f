#pragma once
#include "engine/base/loading.h"
#include "engine/base/pack_file.h"
#include "engine/base/services.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace engine {

namespace detail {
struct AssetEntry {
    std::string Name;
    std::shared_ptr<void> Value;
};
}

// Refers to an asset that may still be loading. T needs this function, which throws if the bytes are not a valid T:
//     static std::shared_ptr<T> Read(const std::string& name, std::string_view bytes);
// It can run in another thread, where services and the graphics card cannot be used: see FinishOnGameThread in
// asset_readers.h.
template <class T>
class Asset : public Loading {
public:
    Asset() = default;
    Asset(Loading loading, std::shared_ptr<detail::AssetEntry> entry)
        : Loading(std::move(loading)), m_Entry(std::move(entry))
    {}

    // Returns null until the asset is loaded.
    const T* Get() const { return m_Entry ? static_cast<const T*>(m_Entry->Value.get()) : nullptr; }
    const T* operator->() const { return Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    const Asset& Result() const { return *this; } // returned by `co_await`

private:
    std::shared_ptr<detail::AssetEntry> m_Entry;
};

struct TextAsset { // the unchanged bytes of a file
    std::string Text;
    static std::shared_ptr<TextAsset> Read(const std::string& name, std::string_view bytes);
};

// Loads files by their full name ("Assets/GameMain/…"). Each file is loaded only once and shared. Loaded assets are
// never changed.
class Assets {
public:
    template <class T>
    Asset<T> Load(const std::string& name, int priority = 50) // loading finishes in a later frame
    {
        return LoadAsset<T>(name, priority, false);
    }
    template <class T>
    Asset<T> LoadNow(const std::string& name) // waits until the asset is loaded
    {
        return LoadAsset<T>(name, 0, true);
    }
    bool Has(const std::string& name) const;
    std::vector<std::string> List(std::string_view folder) const; // files in `folder` and below: full names, sorted
    std::optional<std::string> Bytes(const std::string& name) const; // nullopt: no such file; throws if it is damaged
    void ReleaseUnused();

    void Mount(const std::string& path); // folder or pack file; files mounted later replace files with the same name
    void Frame();                        // finishes pending assets, highest priority first
    bool IsIdle() const { return m_Pending.empty(); } // true: no asset is still being loaded

private:
    using Reader = std::shared_ptr<void> (*)(const std::string&, std::string_view);
    struct AssetState {
        std::shared_ptr<detail::AssetEntry> Entry;
        std::type_index Type;
        Reader Read;
        engine::LoadPromise Promise;
        int Priority;
    };
    AssetState Request(const std::string& name, std::type_index type, Reader read, int priority, bool isImmediate);
    void Finish(const AssetState& asset);

    template <class T>
    Asset<T> LoadAsset(const std::string& name, int priority, bool isImmediate)
    {
        const Reader read = [](const std::string& name, std::string_view bytes) {
            return std::shared_ptr<void>(T::Read(name, bytes));
        };
        const AssetState asset = Request(name, typeid(T), read, priority, isImmediate);
        return Asset<T>(asset.Promise.Loading(), asset.Entry);
    }

    struct Source {
        std::string Folder;
        std::shared_ptr<PackFile> Pack; // null: the files are in `Folder` on the disk
    };
    std::vector<Source> m_Sources;
    std::map<std::string, AssetState, std::less<>> m_Assets;
    std::vector<AssetState> m_Pending;
};

}
