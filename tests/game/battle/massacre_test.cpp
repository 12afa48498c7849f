/*
 * Lets a team of heroes kill thousands of enemies and checks that hardly any object remains and
 * that the game speed does not change the outcome. Fight builds a field, refills it with enemies
 * until all have died, and returns the random state and the heroes' positions as text. Each call
 * starts from the same seed and ends the services, so two calls can be compared directly.
 */
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "game/battle/actors/time_fairy.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/core/test_component.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {

constexpr int Many = 3000;

// Returns true for objects that remain after all enemies have died: Mr. V's fairies, and Julia's bombs, which wait
// for an enemy to touch them.
bool StaysWithoutEnemies(const engine::Entity& entity)
{
    return dynamic_cast<const TimeFairy*>(&entity) ||
           std::string_view(typeid(entity).name()).find("SkillMirageBomb") != std::string_view::npos;
}

struct Massacre : BaseTest {
    // Lets thirteen heroes kill 3000 enemies. Returns the final state, which must be the same at every speed.
    static std::string Fight(float speed)
    {
        std::string story;
        {
            HeroField field;
            The<engine::Random>().Seed(7);
            The<game::Test::TestComponent>().IsRoleInvincible = true;
            std::vector<RoleBase*> heroes;
            for (const int id : {1001, 1002, 1004, 1005, 1006, 1007, 1008, 1009, 1010, 1011, 1017, 1018, 1019})
                heroes.push_back(&field.Hero(id, engine::Euler(0, float(heroes.size()) * 28, 0) * Vec3{0, 0, 2}, 30));
            The<engine::Clock>().SetSpeed(speed);
            int shown = 0;
            // The limit of 900 rounds ends a fight that has stalled; the count of deaths after the
            // loop then fails.
            for (int second = 0; field.Deaths.size() < Many && second < 900; ++second) {
                const auto alive = shown - int(field.Deaths.size());
                // Refills the field to 90 living enemies. With 90 shown and 25 dead, 65 are alive,
                // so 25 new ones come.
                for (int i = alive; i < 90 && shown < Many; ++i, ++shown) {
                    const auto data = std::make_shared<EnemyData>(1101 + shown % 3);
                    data->Position = engine::Euler(0, float(shown) * 37, 0) * Vec3{0, 0, 9 + float(shown % 5)};
                    data->BronType = EnemyBronType::STANDOUT;
                    The<engine::Entities>().Show(data->ClassName, data);
                }
                // At double speed 15 steps cover the same game time as 30 at normal speed, so
                // enemies arrive at the same moments of the battle.
                HeroField::Step(int(30 / speed));
                for (engine::Entity* entity : The<engine::Entities>().InGroup("Enemy")) {
                    auto* enemy = dynamic_cast<Enemy*>(entity);
                    if (enemy && !enemy->IsActive()) enemy->EnemyToBeBorn();
                }
                The<BattleManager>().BattleEnemyManager().ActivationEnemyAll();
                HeroField::Step(int(30 / speed));
            }
            EXPECT_EQ(field.Deaths.size(), Many);
            // The state of the generator reveals even one random number drawn more or less, also
            // where the positions happen to agree.
            story = Format("{0}", The<engine::Random>().State());
            for (const RoleBase* hero : heroes)
                story += Format(", {0} {1}", hero->Object().Position().X, hero->Object().Position().Z);
            The<engine::Clock>().SetSpeed(1);
            HeroField::Wait(90); // Lycuris's toys last 20 seconds, and some of them split into further toys
            for (const char* group : {"Enemy", "Bullet", "Skill"}) {
                for (const engine::Entity* left : The<engine::Entities>().InGroup(group))
                    EXPECT_TRUE(StaysWithoutEnemies(*left)) << group << " left: " << typeid(*left).name();
            }
            // Counted again after the wait, so that a death reported twice or late is noticed.
            EXPECT_EQ(field.Deaths.size(), Many);
        }
        // Comes after the inner block, because the field must be destroyed while its services
        // still exist.
        engine::EndServices();
        return story;
    }
};

}

TEST_F(Massacre, ThreeThousandDeathsLeaveNothing)
{
    const std::string once = Fight(1);
    EXPECT_EQ(Fight(2), once);
}
