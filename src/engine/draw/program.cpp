/*
 * Compiles shader programs and sends vertices, indices, instances and uniform values to OpenGL. A
 * program collects the locations of its uniforms once after linking; Set looks the name up there
 * and first makes the program current, because uniform calls act on the current program. The
 * number of the current program is shared by all programs, which saves repeated switches. A
 * geometry records its vertex layout in a vertex array, so that later uploads change only data.
 * Without a display the handles stay 0 and the calls to OpenGL are skipped.
 */
#include "engine/draw/program.h"

#include "engine/base/log.h"

#include <epoxy/gl.h>

namespace engine {

namespace detail {
extern int DrawCallCount;
extern uint32_t UsedProgram;
}

namespace {
uint32_t Compile(const std::string& name, GLenum kind, std::string_view text)
{
    const uint32_t shader = glCreateShader(kind);
    // The version must come first in a shader. The last directive restarts the line count, so that
    // line numbers in error messages match the text passed in.
    static constexpr std::string_view head =
        "#version 300 es\nprecision highp float;\nprecision highp int;\n#line 1\n";
    const char* parts[] = {head.data(), text.data()};
    // The lengths are needed because a string_view need not end with a zero.
    const GLint lengths[] = {GLint(head.size()), GLint(text.size())};
    glShaderSource(shader, 2, parts, lengths);
    glCompileShader(shader);
    GLint hasSucceeded = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &hasSucceeded);
    if (hasSucceeded) return shader;
    char message[2000] = "";
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    Log(Level::Error, "{0} shader of {1}: {2}", kind == GL_VERTEX_SHADER ? "vertex" : "fragment", name, message);
    glDeleteShader(shader);
    return 0;
}
}

Program::Program(const std::string& name, std::string_view vertex, std::string_view fragment) : m_Name(name)
{
    if (!HasDisplay()) return;
    const uint32_t first = Compile(name, GL_VERTEX_SHADER, vertex);
    const uint32_t second = Compile(name, GL_FRAGMENT_SHADER, fragment);
    // Both shaders are compiled before this test, so one run logs the errors of both.
    if (first && second) {
        m_Handle = glCreateProgram();
        glAttachShader(m_Handle, first);
        glAttachShader(m_Handle, second);
        glLinkProgram(m_Handle);
        GLint hasSucceeded = 0;
        glGetProgramiv(m_Handle, GL_LINK_STATUS, &hasSucceeded);
        if (!hasSucceeded) {
            char message[2000] = "";
            glGetProgramInfoLog(m_Handle, sizeof message, nullptr, message);
            Log(Level::Error, "program {0}: {1}", name, message);
            glDeleteProgram(m_Handle);
            m_Handle = 0;
        }
        GLint count = 0;
        if (m_Handle) glGetProgramiv(m_Handle, GL_ACTIVE_UNIFORMS, &count);
        for (GLint i = 0; i < count; ++i) {
            char text[100] = "";
            GLint size = 0;
            GLenum type = 0;
            glGetActiveUniform(m_Handle, GLuint(i), sizeof text, nullptr, &size, &type, text);
            // Other types, such as vec4, matrices and samplers, count as 4; only SetNumbers reads
            // this number.
            const int numbers = type == GL_FLOAT || type == GL_INT ? 1
                                : type == GL_FLOAT_VEC2            ? 2
                                : type == GL_FLOAT_VEC3            ? 3
                                                                   : 4;
            const int location = glGetUniformLocation(m_Handle, text);
            // OpenGL reports an array as "Lights[0]"; it is stored as "Lights", and a name without
            // a bracket stays whole. Members of uniform blocks have the location −1, so Set
            // ignores them.
            m_Uniforms[Name(std::string_view(text).substr(0, std::string_view(text).find('[')))] = {location,
                                                                                                    numbers};
        }
    }
    // An attached shader lives on until its program is deleted, so its handle can be released
    // here.
    if (first) glDeleteShader(first);
    if (second) glDeleteShader(second);
}

Program::~Program()
{
    if (!m_Handle || !HasDisplay()) return;
    // OpenGL may give the same number to a later program, which Use would then take for the
    // current one.
    if (detail::UsedProgram == m_Handle) detail::UsedProgram = 0;
    glDeleteProgram(m_Handle);
}

void Program::Use()
{
    if (!HasDisplay() || detail::UsedProgram == m_Handle) return;
    glUseProgram(m_Handle);
    detail::UsedProgram = m_Handle;
}

int Program::Location(Name uniform)
{
    Use();
    const auto found = m_Uniforms.find(uniform);
    return found == m_Uniforms.end() ? -1 : found->second.Location;
}

void Program::SetNumbers(Name uniform, Vec4 values)
{
    const auto found = m_Uniforms.find(uniform);
    if (found == m_Uniforms.end()) return;
    switch (found->second.Numbers) {
    case 1: Set(uniform, values.X); break;
    case 2: Set(uniform, Vec2{values.X, values.Y}); break;
    case 3: Set(uniform, Vec3{values.X, values.Y, values.Z}); break;
    default: Set(uniform, values);
    }
}

void Program::Set(Name uniform, float value)
{
    if (const int at = Location(uniform); at >= 0) glUniform1f(at, value);
}
void Program::Set(Name uniform, int value)
{
    if (const int at = Location(uniform); at >= 0) glUniform1i(at, value);
}
void Program::Set(Name uniform, Vec2 value)
{
    if (const int at = Location(uniform); at >= 0) glUniform2f(at, value.X, value.Y);
}
void Program::Set(Name uniform, Vec3 value)
{
    if (const int at = Location(uniform); at >= 0) glUniform3f(at, value.X, value.Y, value.Z);
}
void Program::Set(Name uniform, Vec4 value)
{
    if (const int at = Location(uniform); at >= 0) glUniform4f(at, value.X, value.Y, value.Z, value.W);
}
void Program::Set(Name uniform, const Color& value) { Set(uniform, Vec4{value.R, value.G, value.B, value.A}); }

void Program::Set(Name uniform, const Matrix& value)
{
    const auto& [x, y, z, position] = value;
    // The axes are directions and end with 0, the position ends with 1. A position of (5, 0, 0)
    // puts the 5 at index 12.
    const float columns[16] = {x.X, x.Y, x.Z, 0, y.X,        y.Y,        y.Z,        0,
                               z.X, z.Y, z.Z, 0, position.X, position.Y, position.Z, 1};
    SetMatrix(uniform, columns);
}

void Program::SetMatrix(Name uniform, const float* sixteen)
{
    if (const int at = Location(uniform); at >= 0) glUniformMatrix4fv(at, 1, GL_FALSE, sixteen);
}

void Program::Set(Name sampler, const Texture& texture, int unit)
{
    const int at = Location(sampler);
    if (at < 0) return;
    glActiveTexture(GL_TEXTURE0 + GLenum(unit));
    glBindTexture(GL_TEXTURE_2D, texture.Handle());
    // Unit 0 becomes active again, so that later bindings which choose no unit go there.
    glActiveTexture(GL_TEXTURE0);
    glUniform1i(at, unit);
}

// A program that does not use the block is left as it is, so callers may bind blocks without
// checking.
void Program::BindBlock(const char* block, int bindingPoint)
{
    if (!m_Handle) return;
    const GLuint index = glGetUniformBlockIndex(m_Handle, block);
    if (index != GL_INVALID_INDEX) glUniformBlockBinding(m_Handle, index, GLuint(bindingPoint));
}

UniformBlock::~UniformBlock()
{
    if (m_Buffer && HasDisplay()) glDeleteBuffers(1, &m_Buffer);
}

void UniformBlock::Set(std::span<const Vec4> values)
{
    if (!HasDisplay()) return;
    if (!m_Buffer) glGenBuffers(1, &m_Buffer);
    glBindBuffer(GL_UNIFORM_BUFFER, m_Buffer);
    values = values.first(std::min(values.size(), m_Rows));
    // The buffer has the size of the whole block, even for fewer values: with 12 rows and 5
    // values, 192 bytes are reserved and 80 filled, and the rest is undefined. Surplus values were
    // cut off above. New storage each time lets earlier draw calls keep the old contents.
    glBufferData(GL_UNIFORM_BUFFER, GLsizeiptr(m_Rows * sizeof(Vec4)), nullptr, GL_STREAM_DRAW);
    glBufferSubData(GL_UNIFORM_BUFFER, 0, GLsizeiptr(values.size_bytes()), values.data());
    glBindBufferBase(GL_UNIFORM_BUFFER, GLuint(m_BindingPoint), m_Buffer);
}

Geometry::Geometry(int stride, std::initializer_list<VertexAttribute> attributes, Usage usage)
    : m_Stride(stride), m_Usage(usage)
{
    if (!HasDisplay()) return;
    glGenVertexArrays(1, &m_Array);
    glGenBuffers(1, &m_Buffer);
    Describe(m_Buffer, stride, attributes, 0);
}

Geometry::~Geometry()
{
    if (!m_Array || !HasDisplay()) return;
    glDeleteVertexArrays(1, &m_Array);
    for (uint32_t* buffer : {&m_Buffer, &m_IndexBuffer, &m_InstanceBuffer}) {
        if (*buffer) glDeleteBuffers(1, buffer);
    }
}

void Geometry::Bind() { glBindVertexArray(m_Array); }

// Records where the attributes lie in the buffer. The vertex array remembers the buffer itself, so
// new data in the same buffer needs no new description. Divisor 0 advances the attributes per
// vertex, 1 per instance.
void Geometry::Describe(uint32_t buffer, int stride, std::initializer_list<VertexAttribute> attributes, int divisor)
{
    Bind();
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    using Type = VertexAttribute::Type;
    for (const VertexAttribute& a : attributes) {
        const auto location = GLuint(a.Location);
        const auto* offset = reinterpret_cast<const void*>(intptr_t(a.Offset));
        // The order must match VertexAttribute::Type, whose value is the index. The shader
        // receives floats in each case: a byte of 255 arrives as 255 with Byte and as 1 with
        // UnitByte.
        static constexpr GLenum types[] = {GL_FLOAT,          GL_UNSIGNED_BYTE,  GL_UNSIGNED_BYTE, GL_BYTE,
                                           GL_UNSIGNED_SHORT, GL_UNSIGNED_SHORT, GL_HALF_FLOAT};
        const bool isUnit = a.Kind == Type::UnitByte || a.Kind == Type::SignedUnitByte || a.Kind == Type::UnitShort;
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location, a.Count, types[int(a.Kind)], isUnit, stride, offset);
        glVertexAttribDivisor(location, GLuint(divisor));
    }
    glBindVertexArray(0);
}

void Geometry::SetVertices(const void* corners, int count)
{
    m_VertexCount = count;
    if (!m_Array) return;
    glBindBuffer(GL_ARRAY_BUFFER, m_Buffer);
    // Allocate new memory each time, because a previous draw call may still read the old one.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(count) * m_Stride, corners,
                 m_Usage == Usage::Once ? GL_STATIC_DRAW : GL_STREAM_DRAW);
}

namespace {
// The binding of an index buffer belongs to the bound vertex array. The array is therefore bound
// first, and released at the end so that later index buffers do not attach to it.
void Upload(uint32_t array, uint32_t& buffer, const void* data, size_t bytes, Usage usage)
{
    if (!array) return;
    glBindVertexArray(array);
    if (!buffer) glGenBuffers(1, &buffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(bytes), data,
                 usage == Usage::Once ? GL_STATIC_DRAW : GL_STREAM_DRAW);
    glBindVertexArray(0);
}
}

void Geometry::SetIndices(std::span<const uint32_t> indices)
{
    m_Indices = int(indices.size());
    Upload(m_Array, m_IndexBuffer, indices.data(), indices.size_bytes(), m_Usage);
}

void Geometry::AddInstances(int stride, std::initializer_list<VertexAttribute> attributes)
{
    m_InstanceStride = stride;
    // With 0 instances nothing is drawn until SetInstances gives a count; the initial −1 means
    // that the geometry does not use instances at all.
    m_Instances = 0;
    if (!m_Array) return;
    if (!m_InstanceBuffer) glGenBuffers(1, &m_InstanceBuffer);
    Describe(m_InstanceBuffer, stride, attributes, 1);
}

void Geometry::SetInstances(const void* instances, int count)
{
    m_Instances = count;
    if (!m_Array || !m_InstanceBuffer) return;
    glBindBuffer(GL_ARRAY_BUFFER, m_InstanceBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(count) * m_InstanceStride, instances, GL_STREAM_DRAW);
}

void Geometry::Draw() { Draw(0, m_IndexBuffer ? m_Indices : m_VertexCount); }

void Geometry::Draw(int first, int count)
{
    if (!m_Array || count <= 0 || m_Instances == 0) return;
    Bind();
    if (m_IndexBuffer) {
        // With an index buffer, OpenGL expects the start as an offset in bytes: a first index of 6
        // gives 24.
        const auto* from = reinterpret_cast<const void*>(intptr_t(first) * intptr_t(sizeof(uint32_t)));
        if (m_Instances >= 0)
            glDrawElementsInstanced(GL_TRIANGLES, count, GL_UNSIGNED_INT, from, m_Instances);
        else
            glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT, from);
    } else if (m_Instances >= 0) {
        glDrawArraysInstanced(GL_TRIANGLES, first, count, m_Instances);
    } else {
        glDrawArrays(GL_TRIANGLES, first, count);
    }
    glBindVertexArray(0);
    ++detail::DrawCallCount;
}

}
