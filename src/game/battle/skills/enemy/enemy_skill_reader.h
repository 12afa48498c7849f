#pragma once
#include "engine/base/text.h"

namespace game {

// Reads the numbers in OtherParams of an enemy skill's row. A skill lists its numbers once, in the order of its row:
//
//     void Read(EnemySkillReader& row) override { row(MaxWhirlwinds)(MoveSpeed); }
//
// The battle reads the numbers with this function. The packer counts them with it, to check the row.
class EnemySkillReader {
public:
    EnemySkillReader() = default; // without a row: only counts
    explicit EnemySkillReader(const std::vector<std::string>& otherParams) : m_Texts(&otherParams) {}

    EnemySkillReader& operator()(float& number)
    {
        if (m_Texts) number = engine::ToFloat(m_Texts->at(m_Count));
        ++m_Count;
        return *this;
    }
    EnemySkillReader& operator()(int& number)
    {
        if (m_Texts) number = engine::ToInt(m_Texts->at(m_Count));
        ++m_Count;
        return *this;
    }
    size_t Count() const { return m_Count; }

private:
    const std::vector<std::string>* m_Texts = nullptr;
    size_t m_Count = 0;
};

}
