#include "engine/base/living.h"

#include "engine/base/text.h"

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

void FailReadingNone(const std::string& type) { Fail("a reference to {0} was used after its end", type); }

}
