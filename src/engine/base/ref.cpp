/*
 * Makes references null without knowing them. Those to one object share a counted block, and
 * ending it sets a flag that they look at. One block ends with each use, the other with the
 * object's life; a block stays until its last reference is released.
 */
#include "engine/base/ref.h"

#include "engine/base/log.h"

namespace engine {

void RefTarget::End(RefBlock*& block)
{
    if (block) block->IsOver = true;
    // Gives up the object's own share. The pointer becomes null, so that a later use gets a new
    // block and old references stay null.
    Release(std::exchange(block, nullptr));
}

void RefTarget::EndLife()
{
    m_State = State::Over;
    End(m_UseBlock);
    End(m_LifeBlock);
}

void RefTarget::EndUse()
{
    m_State = State::Spare;
    End(m_UseBlock);
}

void RefTarget::BeginUse() { m_State = State::InUse; }

RefTarget::RefBlock* RefTarget::AddRef(RefBlock*& block)
{
    // A new block already counts 1 for the object itself, so the first reference makes it 2.
    if (!block) block = new RefBlock;
    ++block->References;
    return block;
}

RefTarget::RefBlock* RefTarget::AddRef()
{
    if (m_State == State::InUse) return AddRef(m_UseBlock);
    LogMisuse("a reference was made to a hidden or destroyed object");
    return nullptr;
}

RefTarget::RefBlock* RefTarget::AddPartRef() { return m_State == State::Over ? nullptr : AddRef(m_LifeBlock); }

void RefTarget::Release(RefBlock* block)
{
    if (block && --block->References == 0) delete block;
}

void detail::ThrowNullRef(const std::string& type) { Fail("a null reference to {0} was used", type); }

}
