#pragma once
#include "engine/base/fields.h"
#include "engine/base/json.h"
#include "engine/world/object.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// An object with components and children, or a whole scene, loaded from a file. World::Make creates copies of it.
struct Template {
    struct ComponentData {
        std::string Class;
        Json Fields;
    };
    struct Node {
        std::string Name;
        engine::Name Tag, Layer; // empty layer: uses the parent's layer
        bool IsInactive = false;
        Vec3 Position, Scale{1, 1, 1};
        Quat Rotation;
        std::vector<ComponentData> Components;
        std::vector<Node> Children;
    };
    std::string Name; // name of the template's asset
    Node Top;

    static std::shared_ptr<Template> Read(const std::string& name, std::string_view bytes);
};

namespace detail {
// Reads or writes the path. While a scene or template is being created, calls `take` instead, with the object at that
// path. `take` returns whether the object is suitable.
void PutPathRef(Archive& a, std::string& path, const std::string& type,
                const std::function<bool(SceneObject*)>& take);
}

// A reference to another part of the same scene or entity. In files it is a path. It is resolved before OnCreate, and
// stays valid when the entity is hidden and reused. Null: no path, or the part is destroyed.
template <class T = SceneObject>
class PathRef {
public:
    T* Get() const { return m_Ref.Get(); }
    T* operator->() const { return m_Ref.operator->(); }
    T& operator*() const { return *m_Ref; }
    explicit operator bool() const { return bool(m_Ref); }
    PathRef& operator=(T* other) // works like a Ref: null once `other` is hidden or destroyed
    {
        m_Ref = other;
        return *this;
    }

    void Serialize(Archive& a)
    {
        detail::PutPathRef(a, m_Path, TypeName<T>(), [this](SceneObject* found) {
            if constexpr (std::is_same_v<T, SceneObject>)
                m_Ref = Ref<T>::UntilDestroyed(found);
            else
                m_Ref = Ref<T>::UntilDestroyed(found ? found->template Get<T>() : nullptr);
            return bool(m_Ref);
        });
    }

private:
    Ref<T> m_Ref;
    std::string m_Path;
};

}
