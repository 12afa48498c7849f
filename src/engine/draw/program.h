#pragma once
#include "engine/base/math.h"
#include "engine/base/name.h"
#include "engine/draw/texture.h"

#include <initializer_list>
#include <unordered_map>

namespace engine {

// A vertex and a fragment shader in GLSL ES 3.00, without the version line. Compile errors are logged with the
// program's name; the program then draws nothing.
class Program {
public:
    Program(const std::string& name, std::string_view vertex, std::string_view fragment);
    ~Program();
    Program(const Program&) = delete;

    // Use and Set make this program the current one. Set ignores unknown uniforms, because compilers remove unused
    // ones.
    void Use();
    void Set(Name uniform, float value);
    void Set(Name uniform, int value);
    void Set(Name uniform, Vec2 value);
    void Set(Name uniform, Vec3 value);
    void Set(Name uniform, Vec4 value);
    void Set(Name uniform, const Color& value);
    void Set(Name uniform, const Matrix& value);              // sets a uniform of the type mat4
    void SetNumbers(Name uniform, Vec4 values);               // uses as many of the four values as the uniform has
    void SetMatrix(Name uniform, const float* sixteen);       // `sixteen`: 16 values, column by column
    void Set(Name sampler, const Texture& texture, int unit); // `unit`: 0–15, different for each sampler
    void BindBlock(const char* block, int bindingPoint);      // connects a uniform block with a binding point

    bool IsReady() const { return m_Handle != 0; }
    uint32_t Handle() const { return m_Handle; }

private:
    struct Uniform {
        int Location = -1, Numbers = 0;
    };
    int Location(Name uniform);
    std::string m_Name;
    uint32_t m_Handle = 0;
    std::unordered_map<Name, Uniform> m_Uniforms;
};

// Values that several programs share, at one binding point: `layout(std140) uniform NAME { … }`.
class UniformBlock {
public:
    // `rows`: number of vec4 in the block
    UniformBlock(int bindingPoint, int rows) : m_BindingPoint(bindingPoint), m_Rows(size_t(rows)) {}
    ~UniformBlock();
    UniformBlock(const UniformBlock&) = delete;
    void Set(std::span<const Vec4> values);

private:
    int m_BindingPoint;
    size_t m_Rows;
    uint32_t m_Buffer = 0;
};

// A vertex attribute and its position in memory. `Location` is its number in the shader: `layout(location =
// Location) in …`.
struct VertexAttribute {
    enum class Type { Float, Byte, UnitByte, SignedUnitByte, Short, UnitShort, Half }; // Unit…: scaled to 0–1 or −1–1
    int Location, Count;
    Type Kind;
    int Offset; // offset of the attribute in bytes from the start of the vertex
};
enum class Usage { Once, OftenChanged };

class Geometry {
public:
    Geometry(int stride, std::initializer_list<VertexAttribute> attributes, Usage usage = Usage::Once);
    ~Geometry();
    Geometry(const Geometry&) = delete;

    void SetVertices(const void* corners, int count);
    void SetIndices(std::span<const uint32_t> indices);
    // Adds attributes that change once per instance, to draw the same mesh many times in one call.
    void AddInstances(int stride, std::initializer_list<VertexAttribute> attributes);
    void SetInstances(const void* instances, int count);

    void Draw(); // draws the whole geometry
    // Draws a part of the geometry. `first` and `count` refer to indices, or to vertices if there are no indices.
    void Draw(int first, int count);

private:
    void Bind();
    void Describe(uint32_t buffer, int stride, std::initializer_list<VertexAttribute> attributes, int divisor);
    uint32_t m_Array = 0, m_Buffer = 0, m_IndexBuffer = 0, m_InstanceBuffer = 0;
    int m_Stride, m_InstanceStride = 0, m_VertexCount = 0, m_Indices = 0, m_Instances = -1;
    Usage m_Usage;
};

}
