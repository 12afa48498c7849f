/*
 * Stores shader values by name and looks them up in layers: a material's own value comes first,
 * then the default of its shader, then an empty Value. A global set as a single Value is stored
 * twice, by name for Get and as rows of the uniform block. Globals set as a span go into the block
 * only, so Get does not return them.
 */
#include "engine/draw/material.h"

#include "engine/base/log.h"
#include "engine/base/services.h"
#include "engine/draw/shaders_inner.h"

namespace engine {

void Properties::Set(Name property, const Value& value)
{
    for (auto& [name, old] : m_All) {
        if (name == property) {
            old = value;
            return;
        }
    }
    m_All.emplace_back(property, value);
}

const Value* Properties::Find(Name property) const
{
    for (const auto& [name, value] : m_All) {
        if (name == property) return &value;
    }
    return nullptr;
}

std::shared_ptr<Material> Material::Make(Name shader)
{
    const ShaderInfo* info = FindShader(shader);
    if (!info) {
        LogOnce(Level::Warning, "there is no shader {0}", shader);
        return nullptr;
    }
    auto material = std::make_shared<Material>();
    material->m_Shader = info;
    return material;
}

namespace {
const Value* DefaultOf(const ShaderInfo& shader, Name property)
{
    for (const auto& [name, value] : shader.Defaults) {
        if (name == property) return &value;
    }
    return nullptr;
}
}

// Asks only the shader's defaults. A value set on the material that the shader does not declare
// gives false here, although Get returns it.
bool Material::Has(Name property) const { return DefaultOf(*m_Shader, property) != nullptr; }
void Material::Set(Name property, const Value& value) { m_Values.Set(property, value); }
Name Material::Shader() const { return m_Shader->Name; }

const Value& Material::Get(Name property) const
{
    static const Value none;
    if (const Value* own = m_Values.Find(property)) return *own;
    const Value* standard = DefaultOf(*m_Shader, property);
    return standard ? *standard : none;
}

void Material::SetShader(Name shader)
{
    if (const ShaderInfo* info = FindShader(shader))
        m_Shader = info;
    else
        LogOnce(Level::Warning, "there is no shader {0}", shader);
}

void Shaders::Set(Name global, const Value& value)
{
    m_Globals.Set(global, value);
    const Vec4 numbers = value.Vector();
    Set(global, std::span(&numbers, 1));
}

void Shaders::Set(Name global, std::span<const Vec4> values)
{
    const GlobalRows rows = RowsOf(global);
    // Values beyond the rows reserved for this global are dropped, so they cannot overwrite its
    // neighbours. With fewer values, the remaining rows keep their old content.
    std::copy_n(values.begin(), std::min(values.size(), size_t(rows.Count)), m_Block.begin() + rows.First);
}

const Value& Shaders::Get(Name global) const
{
    static const Value none;
    const Value* value = m_Globals.Find(global);
    return value ? *value : none;
}

}
