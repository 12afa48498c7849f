/*
 * Tracks who refers to an object through small counted blocks, one for a period of use and one for
 * the whole life. Ending either gives up the object's own count, so a block can outlast the object
 * until its last reference is released.
 */
#include "engine/base/living.h"

#include "engine/base/log.h"

namespace engine {

void RefTarget::End(RefBlock*& life)
{
    // Must come before Release, which may delete the block.
    if (life) life->IsOver = true;
    Release(std::exchange(life, nullptr));
}

void RefTarget::EndLife()
{
    m_State = State::Over;
    End(m_Use);
    End(m_Life);
}

void RefTarget::EndUse()
{
    m_State = State::Spare;
    End(m_Use);
}

void RefTarget::BeginUse() { m_State = State::InUse; }

RefTarget::RefBlock* RefTarget::AddRef(RefBlock*& life)
{
    if (!life) life = new RefBlock;
    ++life->References;
    return life;
}

RefTarget::RefBlock* RefTarget::AddRef()
{
    if (m_State == State::InUse) return AddRef(m_Use);
    LogMisuse("a reference was made to a hidden or destroyed object");
    return nullptr;
}

RefTarget::RefBlock* RefTarget::AddPartRef() { return m_State == State::Over ? nullptr : AddRef(m_Life); }

void RefTarget::Release(RefBlock* life)
{
    if (life && --life->References == 0) delete life;
}

void detail::ThrowNullRef(const std::string& type) { Fail("a null reference to {0} was used", type); }

}
