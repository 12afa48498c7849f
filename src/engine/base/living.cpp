#include "engine/base/living.h"

#include "engine/base/log.h"

namespace engine {

void Living::End(Life*& life)
{
    if (life) life->IsOver = true;
    Drop(std::exchange(life, nullptr));
}

void Living::EndLife()
{
    m_State = State::Over;
    End(m_Use);
    End(m_Life);
}

void Living::EndUse()
{
    m_State = State::Spare;
    End(m_Use);
}

void Living::BeginUse() { m_State = State::InUse; }

Living::Life* Living::Share(Life*& life)
{
    if (!life) life = new Life;
    ++life->References;
    return life;
}

Living::Life* Living::Share()
{
    if (m_State == State::InUse) return Share(m_Use);
    LogMisuse("a reference was made to a hidden or destroyed object");
    return nullptr;
}

Living::Life* Living::SharePart() { return m_State == State::Over ? nullptr : Share(m_Life); }

void Living::Drop(Life* life)
{
    if (life && --life->References == 0) delete life;
}

void detail::ThrowNullRef(const std::string& type) { Fail("a null reference to {0} was used", type); }

}
