#include "engine/base/living.h"

#include "engine/base/text.h"

#include <string_view>

namespace engine {

void Living::EndLife()
{
    if (!m_Life) return;
    m_Life->Over = true;
    Drop(std::exchange(m_Life, nullptr));
}

Living::Life* Living::Share()
{
    if (!m_Life) m_Life = new Life;
    ++m_Life->References;
    return m_Life;
}

void Living::Drop(Life* life)
{
    if (life && --life->References == 0) delete life;
}

void FailReadingNone(const char* type)
{
    // "… [with T = game::Enemy]"
    std::string_view name = type;
    if (const auto at = name.find("T = "); at != name.npos) name = name.substr(at + 4, name.rfind(']') - at - 4);
    Fail("a reference to {0} was used after its end", name);
}

}
