#pragma once
#include "engine/base/math.h"
#include "engine/base/name.h"
#include "engine/base/pool.h"
#include "engine/draw/texture.h"

#include <concepts>
#include <memory>
#include <span>
#include <vector>

namespace engine {

struct ShaderInfo;
class Program;

// A value of a shader: a number, vector, colour or texture. Reading it as another type converts it.
class Value {
public:
    Value() = default;
    Value(float number) : m_Numbers{number, 0, 0, 0} {}
    Value(int number) : Value(float(number)) {}
    template <std::same_as<bool> B> // a template, so that pointers do not convert to bool
    Value(B isOn) : Value(isOn ? 1.f : 0.f)
    {}
    Value(Vec2 v) : m_Numbers{v.X, v.Y, 0, 0} {}
    Value(Vec3 v) : m_Numbers{v.X, v.Y, v.Z, 0} {}
    Value(Vec4 v) : m_Numbers(v) {}
    Value(const engine::Color& c) : m_Numbers{c.R, c.G, c.B, c.A} {}
    Value(TextureRef texture) : m_Texture(std::move(texture)) {}

    float Float() const { return m_Numbers.X; }
    Vec4 Vector() const { return m_Numbers; }
    engine::Color Color() const { return {m_Numbers.X, m_Numbers.Y, m_Numbers.Z, m_Numbers.W}; }
    const TextureRef& Texture() const { return m_Texture; }
    bool operator==(const Value&) const = default;

private:
    Vec4 m_Numbers;
    TextureRef m_Texture;
};

// A small map from names to values. Stored in a vector, because it has only a few entries.
class Properties {
public:
    void Set(Name property, const Value& value);
    const Value* Find(Name property) const;
    void Clear() { m_All.clear(); }
    bool IsEmpty() const { return m_All.empty(); }
    auto begin() const { return m_All.begin(); }
    auto end() const { return m_All.end(); }

private:
    PooledVector<std::pair<Name, Value>> m_All;
};

// Appearance of a surface: a shader and its values. Values that the shader does not use are kept for the next shader.
class Material {
public:
    static std::shared_ptr<Material> Make(Name shader); // null: the shader does not exist
    std::shared_ptr<Material> Copy() const { return MakePooled<Material>(*this); }

    bool Has(Name property) const;
    void Set(Name property, const Value& value);
    const Value& Get(Name property) const; // returns 0 if the property is unknown
    Name Shader() const;
    void SetShader(Name shader); // if this shader does not exist, keeps the current one
    const ShaderInfo& Info() const { return *m_Shader; }
    const Properties& OwnValues() const { return m_Values; }

private:
    const ShaderInfo* m_Shader = nullptr;
    Properties m_Values;
};
using MaterialRef = std::shared_ptr<Material>;

// Values and keywords that all shaders can read. They are kept between scenes. Unset values are 0.
class Shaders {
public:
    static constexpr int BlockRowCount = 72;

    void Set(Name global, const Value& value);
    void Set(Name global, std::span<const Vec4> values); // for "_LitPosList" and "_LitColList", ten values each
    const Value& Get(Name global) const;
    void Switch(Name keyword, bool isOn) { Set(keyword, isOn); }
    bool IsOn(Name keyword) const { return Get(keyword).Float() != 0; }
    // Level of detail: 301 draws everything; 201 leaves out rim light, wetness, fog texture and image effects.
    void SetDetail(int level) { m_Detail = level; }
    int Detail() const { return m_Detail; }

    std::span<const Vec4> Block() const { return m_Block; } // all values, in the layout of the shaders' uniform block

private:
    Properties m_Globals;
    std::vector<Vec4> m_Block = std::vector<Vec4>(BlockRowCount);
    int m_Detail = 301;
};

}
