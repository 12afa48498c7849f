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

// What a shader reads: a number, a vector, a colour or a texture. Read as another kind it is converted.
class Value {
public:
    Value() = default;
    Value(float number) : m_Numbers{number, 0, 0, 0} {}
    Value(int number) : Value(float(number)) {}
    template <std::same_as<bool> B> // and no pointer
    Value(B isOn) : Value(isOn ? 1.f : 0.f)
    {}
    Value(Vec2 v) : m_Numbers{v.X, v.Y, 0, 0} {}
    Value(Vec3 v) : m_Numbers{v.X, v.Y, v.Z, 0} {}
    Value(Vec4 v) : m_Numbers(v) {}
    Value(const engine::Color& c) : m_Numbers{c.R, c.G, c.B, c.A} {}
    Value(TextureRef texture) : m_Texture(std::move(texture)) {}

    float Float() const { return m_Numbers.X; }
    int Int() const { return int(m_Numbers.X); }
    Vec4 Vector() const { return m_Numbers; }
    engine::Color Color() const { return {m_Numbers.X, m_Numbers.Y, m_Numbers.Z, m_Numbers.W}; }
    const TextureRef& Texture() const { return m_Texture; }
    bool operator==(const Value&) const = default;

private:
    Vec4 m_Numbers;
    TextureRef m_Texture;
};

// Names with their values; a handful each, so they lie in a row.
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

// How a surface looks: a shader and its values. Values that the shader does not know are kept for the next one.
class Material {
public:
    static std::shared_ptr<Material> Make(Name shader); // none when there is no such shader
    std::shared_ptr<Material> Copy() const { return MakePooled<Material>(*this); }

    bool Has(Name property) const;
    void Set(Name property, const Value& value);
    const Value& Get(Name property) const; // 0 when unknown
    Name Shader() const;
    void SetShader(Name shader); // unknown: the old one stays
    const ShaderInfo& Info() const { return *m_Shader; }
    const Properties& Own() const { return m_Values; }

private:
    const ShaderInfo* m_Shader = nullptr;
    Properties m_Values;
};
using MaterialRef = std::shared_ptr<Material>;

// Values and keywords that all shaders see. They outlive scenes; what was never set reads 0.
class Shaders {
public:
    static constexpr int Rows = 72;

    void Set(Name global, const Value& value);
    void Set(Name global, std::span<const Vec4> values); // "_LitPosList", "_LitColList": ten each
    const Value& Get(Name global) const;
    void Switch(Name keyword, bool isOn) { Set(keyword, isOn); }
    bool IsOn(Name keyword) const { return Get(keyword).Float() != 0; }
    // 201 leaves out rim light, wetness, fog texture and image effects, 301 draws all.
    void SetDetail(int level) { m_Detail = level; }
    int Detail() const { return m_Detail; }

    void Warm();                                            // compiles all programs, behind the start page
    std::span<const Vec4> Block() const { return m_Block; } // as the shaders' uniform block has it

private:
    Properties m_Globals;
    std::vector<Vec4> m_Block = std::vector<Vec4>(Rows);
    int m_Detail = 301;
};

}
