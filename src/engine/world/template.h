#pragma once
#include "engine/base/fields.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/world/object.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A ready-made object, or a whole scene, as an asset: World::Make copies it.
struct Template {
    struct Part {
        std::string Class;
        Json Fields;
    };
    struct Node {
        std::string Name;
        engine::Name Tag, Layer; // without a layer it has its parent's
        bool IsOff = false;
        Vec3 Place, Scale{1, 1, 1};
        Quat Turn;
        std::vector<Part> Parts;
        std::vector<Node> Children;
    };
    std::string Name; // of the asset
    Node Top;

    static std::shared_ptr<Template> Read(const std::string& name, std::string_view bytes);
};

// Ties the references of one component while its scene or template is put together.
class Ties : public Archive {
public:
    Ties(SceneObject& object, std::span<SceneObject* const> tops) : m_Object(object), m_Tops(tops) {}
    SceneObject* Find(std::string_view path) const; // "../Box" from the object, "/Points/A" from the top
    void Miss(std::string_view path, const std::string& type) const;

    bool IsReading() const override { return false; }
    bool Begin(const char*) override { return true; }
    void Value(bool&) override {}
    void Value(int&) override {}
    void Value(int64_t&) override {}
    void Value(float&) override {}
    void Value(double&) override {}
    void Value(std::string&) override {}
    void Value(DateTime&) override {}
    void Value(TimeSpan&) override {}
    void Value(Color&) override {}
    void Floats(std::span<float>) override {}
    void Enum(int&, std::span<const std::string_view>) override {}
    int BeginList(int count, int) override { return count; }
    int BeginMap(int count) override { return count; }
    void Key(int, std::string&) override {}
    bool Null(bool isNull) override { return isNull; }

private:
    SceneObject& m_Object;
    std::span<SceneObject* const> m_Tops;
};

// A reference that files give as a path; tied before OnCreate. None when nothing was written.
template <class T = SceneObject>
class Tied {
public:
    T* Get() const { return m_Ref.Get(); }
    T* operator->() const { return m_Ref.operator->(); }
    T& operator*() const { return *m_Ref; }
    explicit operator bool() const { return bool(m_Ref); }
    Tied& operator=(T* other)
    {
        m_Ref = other;
        return *this;
    }
    const std::string& Path() const { return m_Path; }

    void PutItself(Archive& a)
    {
        const auto* ties = dynamic_cast<Ties*>(&a);
        if (!ties) return a.Value(m_Path);
        if (m_Path.empty()) return;
        SceneObject* found = ties->Find(m_Path);
        if constexpr (std::is_same_v<T, SceneObject>)
            m_Ref = found;
        else
            m_Ref = found ? found->template Get<T>() : nullptr;
        if (!m_Ref) ties->Miss(m_Path, TypeName<T>());
    }

private:
    Ref<T> m_Ref;
    std::string m_Path;
};

}
