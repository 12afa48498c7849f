/*
 * Builds small scenes from JSON text and checks how styles, weather, particles, lamps, lightning,
 * the camera point and art loading react. A test typically writes presets into the folder mounted
 * by the fixture, loads its objects, changes the style or weather through StyleScenesSetting, runs
 * some steps and reads shader globals, lights, particle systems or logged events. Some effects are
 * checked right after a setter and others only after a step, so the place of each Steps call
 * matters.
 */
#include "engine/base/registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/renderer.h"
#include "engine/motion/particles.h"
#include "engine/world/world.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/core/scene_events.h"
#include "game/run/components.h"
#include "game/scene/lightning.h"
#include "game/scene/main_ui_scene.h"
#include "game/scene/multi_lits.h"
#include "game/scene/style_scenes_setting.h"
#include "game/scene/vcam.h"
#include "tests/engine/base/base_test.h"
#include "tests/pack/folder.h"

using namespace game;
using engine::Assets;
using engine::Component;
using engine::SceneObject;
using engine::Shaders;
using engine::Template;
using engine::World;

namespace {

struct SceneTest : BaseTest {
    TestFolder Presets;
    std::vector<std::string> Log;
    Scope Events;

    SceneTest()
    {
        The<Assets>().Mount("build/assets");
        The<Assets>().Mount(Presets.Path);
        RegisterComponents(The<engine::Registry<Component>>());
        Events.On<SceneStyleChangeEvent>(
            [this](const SceneStyleChangeEvent& e) { Log.push_back(std::string(engine::NameOf(e.Style))); });
        Events.On<SnowEvent>([this] { Log.push_back("snow"); });
        Events.On<FuracanEvent>([this] { Log.push_back("storm"); });
    }
    // Stores the text under the asset name that belongs to a style or weather name, so it has to
    // be written before a scene or SetIWeather asks for that name.
    void Preset(const std::string& name, const std::string& text) { Presets.Write(StyleAssetName(name), text); }
    static SceneObject& Load(const std::string& text) { return The<World>().Make(*Template::Read("test", text)); }
    // One round is 1/60 s, so Steps(120) is two seconds of world time. Physics runs before Step
    // and LateStep comes last, so late code sees the results of both.
    static void Steps(int count)
    {
        for (int i = 0; i < count; ++i) {
            Frame();
            The<World>().StepPhysics(1 / 60.f);
            The<World>().Step(1 / 60.f);
            The<World>().LateStep(1 / 60.f);
        }
    }
    static float Global(const char* name) { return The<Shaders>().Get(name).Float(); }
};

}

TEST_F(SceneTest, TimesOfDayAndWeather)
{
    Preset("Rain", R"({"isRain":true,"isFlowMap":true,"windPow":2,"monsterBrightness":0.8})");
    Preset("Snow", R"({"isSnow":true,"snowIntensity":1.5,"isFog":true,"heightFogRange":true})");
    auto& light = Load(R"({"name":"Sun","tag":"MainLight","has":[["Light",{}]]})");
    auto& setting = Load(R"({"name":"Styles","has":[["StyleScenesSetting",
        {"styleScenes":["Day","Dusk","Night"],"weathers":["Rain","Snow"]}]]})")
                        .Need<StyleScenesSetting>();
    EXPECT_EQ(Global("SURFACENORMAL_ON"), 1); // set by the first weather when the scene starts

    setting.SetSceneStyle(SceneStyle::Night);
    // Read while the weather is off, as the reference for the light checks below.
    const Color moon = light.Need<engine::Light>().GetColor();
    EXPECT_EQ(Global("NightON"), 1);
    EXPECT_EQ(Global("SURFACENORMAL_ON"), 0); // removed, because the weather is switched off
    Steps(1);
    EXPECT_EQ(Log, std::vector<std::string>{"Night"});

    setting.SetWeatherStart(true);
    setting.SetWeatherLevel(12); // higher than the scene's highest weather level
    // Level 12 is cut to 2, the number of weathers, and picks the second one, Snow.
    setting.SetSceneStyle(SceneStyle::Night);
    EXPECT_EQ(setting.WeatherLevel(), 2);
    EXPECT_EQ(Global("TOP_ON"), 1);
    setting.SetSceneStyle(SceneStyle::Night); // fires only "Night": the weather has not changed
    // Both style changes come before this single step, so the log grows by four entries at once:
    // "Night", "snow" and "storm" from the first call, then "Night" alone from the second.
    Steps(1);
    EXPECT_EQ(Log, (std::vector<std::string>{"Night", "Night", "snow", "storm", "Night"}));

    setting.SetWeatherLevel(1);
    setting.SetSceneStyle(SceneStyle::Night);
    EXPECT_FLOAT_EQ(light.Need<engine::Light>().GetColor().R, moon.R * 0.9f);
    setting.SetIWeather("Snow"); // this weather has no particles: it only adds haze, and resets light and ground
    EXPECT_EQ(light.Need<engine::Light>().GetColor(), moon);
    // TOP_ON was 1 when level 2 picked this same preset. Chosen by name, Snow leaves it at 0. No
    // step runs in between, so the change has to happen inside the call.
    EXPECT_EQ(Global("TOP_ON"), 0);
    EXPECT_EQ(Global("STYLEFOG_ON"), 1);

    setting.SetWeatherLevel(0);
    setting.SetIWeather("");
    EXPECT_EQ(setting.WeatherLevel(), 0); // 0: no weather

    // Brings TOP_ON back to 1. Otherwise it would already be 0, and the check after the
    // destruction would prove nothing.
    setting.SetWeatherLevel(2);
    setting.SetSceneStyle(SceneStyle::Night);
    EXPECT_EQ(Global("TOP_ON"), 1);
    setting.Object().Destroy();
    Steps(1);
    EXPECT_EQ(Global("TOP_ON"), 0); // the next scene has no snow
}

TEST_F(SceneTest, ParticlesDependOnWeather)
{
    Preset("Storm", R"({"isFog":true,"heightFogRange":true,"weatherParticle":"Rain"})");
    auto& scene = Load(R"({"name":"Street","in":[
        {"name":"Styles","has":[["StyleScenesSetting",{"styleScenes":["Day","Dusk","Night"]}]]},
        {"name":"Leaves","has":[["ScenesFXControl",{}],["ParticleSystem",{"loop":true,"playsOnAwake":false}]]},
        {"name":"Papers","has":[["ScenesFXControl",{"furacanUse":true}],["ParticleSystem",{"loop":true,"playsOnAwake":false}]]},
        {"name":"Moths","has":[["SceneFXLitControl",{}],["ParticleSystem",{"loop":true,"playsOnAwake":false}]]}]})");
    auto& styles = *scene.FindInChildren<StyleScenesSetting>();
    // Joins the names of the systems that emit after two steps, in the order of the list. None of
    // them plays on awake, so an emitting one was started by its control component.
    const auto inTheAir = [&] {
        Steps(2);
        std::string found;
        for (const char* name : {"Leaves", "Papers", "Moths"}) {
            if (scene.Find(name)->Need<engine::ParticleSystem>().IsEmitting()) found += name;
        }
        return found;
    };
    EXPECT_EQ(inTheAir(), "");
    styles.SetSceneStyle(SceneStyle::Daytime);
    EXPECT_EQ(inTheAir(), "Leaves");
    styles.SetSceneStyle(SceneStyle::Night);
    EXPECT_EQ(inTheAir(), "LeavesMoths");
    // The storm swaps the leaves for the papers, the only system with furacanUse. This scene lists
    // no weathers, so the preset is chosen by name.
    styles.SetWeatherStart(true);
    styles.SetIWeather("Storm");
    styles.SetSceneStyle(SceneStyle::Daytime);
    EXPECT_EQ(inTheAir(), "Papers");
}

TEST_F(SceneTest, EffectsDependOnTimeOfDay)
{
    Preset("Hot", R"({"onHotDistrot":true})");
    auto& scene = Load(R"({"name":"Street","in":[
        {"name":"Styles","has":[["StyleScenesSetting",{"styleScenes":["Hot","Dusk","Night"]}]]},
        {"name":"Eye","has":[["Camera",{}],["HotDisturbanceEffect",{}]]},
        {"name":"Fireflies","has":[["FireflyControl",{}]]},
        {"name":"Patrol","has":[["FireflyControl",{"style":"Dusk"}],["FlashLampColControl",{"r1":"Red","r2":"Blue"}]],
         "in":[{"name":"Red","has":[["ParticleSystem",{}]]},{"name":"Blue","has":[["ParticleSystem",{}]]}]},
        {"name":"Sign","has":[["Light",{"colour":"#FF0000"}],["NeonLightColControl",{}]]}]})");
    auto& styles = *scene.FindInChildren<StyleScenesSetting>();
    auto& sign = scene.Find("Sign")->Need<engine::Light>();
    // Sets a style, runs 360 steps (six seconds) and joins the names of the effects in the order
    // of the checks below. Active states and haze are read at the end, but colours are tracked
    // over all steps, because a single sample could miss part of a flicker.
    const auto seen = [&](SceneStyle style) {
        styles.SetSceneStyle(style);
        std::string found;
        float min = 10, max = 0, red = 0;
        for (int i = 0; i < 360; ++i) { // long enough for both flicker rhythms
            Steps(1);
            min = std::min(min, sign.GetColor().R);
            max = std::max(max, sign.GetColor().R);
            red = std::max(
                red, scene.Find("Patrol/Red")->Need<engine::ParticleSystem>().OwnMaterial().Get("_Color").Color().R);
        }
        for (const char* name : {"Fireflies", "Patrol"}) found += scene.Find(name)->IsSelfActive() ? name : "";
        if (!scene.FindInChildren<engine::Camera>()->Effects().empty()) found += "Haze";
        // The sign's own red is 1 (#FF0000), so a flicker must go nearly dark and also exceed the
        // plain colour. A steady sign would keep min and max at 1 and fail both conditions.
        if (min < 0.1f && max > 1.1f) found += "Flicker";
        if (red > 0.5f && red < 0.7f) found += "Red";
        return found;
    };
    EXPECT_EQ(seen(SceneStyle::Daytime), "Haze");
    EXPECT_EQ(seen(SceneStyle::Dusk), "PatrolRed");
    // The patrol car is hidden; its lamps keep their last colour.
    EXPECT_EQ(seen(SceneStyle::Night), "FirefliesFlickerRed");
}

TEST_F(SceneTest, Lightning)
{
    // Both ends of the range are 2, which leaves nothing to chance: one flash every two seconds.
    // The moon's three seconds are fixed in the same way.
    Preset("Storm", R"({"isFlash":true,"timeRange":[2,2],"weatherParticle":"Rain"})");
    auto& light = Load(R"({"name":"Moon","tag":"MainLight","has":[["Light",{}],
        ["Lightning",{"lightningIntensity":4,"nextTimeMin":3,"nextTimeMax":3}]]})")
                      .Need<engine::Light>();
    auto& setting =
        Load(R"({"name":"Styles","has":[["StyleScenesSetting",{"ThunderSoundsId":[]}]]})").Need<StyleScenesSetting>();
    setting.SetWeatherStart(true);
    setting.SetWeatherFlash(true);
    setting.SetIWeather("Storm");
    light.SetIntensity(1.6f);
    std::vector<int> flashes; // steps in which a flash of lightning begins
    std::vector<float> moon;
    float brightest = 0, before = 0;
    // 270 steps are 4.5 seconds. Three flashes 120 steps apart fit in only if the first one begins
    // within about 30 steps.
    for (int step = 0; step < 270; ++step) {
        Steps(1);
        const float now = Global("_FlashTime");
        // Counts only the change from exactly 0 to a positive value, so a flash that lasts several
        // steps is recorded once.
        if (before == 0 && now > 0) flashes.push_back(step);
        brightest = std::max(brightest, now);
        before = now;
        moon.push_back(light.Intensity());
    }
    // Entry n is taken after n + 1 steps: 175 is at 2.93 s, just before the moon's flash, and 182
    // at 3.05 s, during it. The last entry shows that the light returns to the 1.6 set above.
    EXPECT_FLOAT_EQ(moon[175], 1.6f); // the moonlight flashes every three seconds, independently of the weather
    EXPECT_NEAR(moon[182], 4, 0.3f);
    EXPECT_FLOAT_EQ(moon.back(), 1.6f);
    EXPECT_GT(brightest, 0.9f);
    ASSERT_EQ(flashes.size(), 3u);
    EXPECT_NEAR(flashes[1] - flashes[0], 120, 2);
    setting.SetWeatherFlash(false);
    Steps(1);
    EXPECT_EQ(Global("FLASHON"), 0);
}

TEST_F(SceneTest, LampsAreOnFromDuskToNight)
{
    auto& scene = Load(R"({"name":"Street","in":[
        {"name":"Styles","has":[["StyleScenesSetting",{"styleScenes":["Day","Dusk","Night"]}]]},
        {"name":"A","at":[1,4,2],"has":[["Light",{"kind":"Point","range":9}],["MultiLitsTag",{"shakeStrength":0.2}]]},
        {"name":"Lamps","has":[["MultiLitsContainer",{"pointLits":["/A"]}]]}]})");
    auto& styles = *scene.FindInChildren<StyleScenesSetting>();
    // Daytime stands between the two lit styles, so the lamp has to go out and come on again.
    for (const auto& [style, lamps] :
         {std::pair{SceneStyle::Dusk, 1}, {SceneStyle::Daytime, 0}, {SceneStyle::Night, 1}}) {
        styles.SetSceneStyle(style);
        Steps(2);
        EXPECT_EQ(Global("_LitCount"), float(lamps)) << int(style);
    }
}

TEST_F(SceneTest, LookatPointFollowsLeaderAndBoss)
{
    auto& hero = The<World>().Make("Hero");
    auto& boss = The<World>().Make("Boss");
    auto& point = Load(R"({"name":"Point","has":[["LookatPoint",{}]]})").Need<LookatPoint>();
    Steps(1);
    EXPECT_EQ(point.Object().Position(), Vec3()); // no leader yet: the point stays at the origin
    hero.SetPosition({5, 0, 0});
    point.SetFollowTarget(&hero);
    Steps(1);
    EXPECT_EQ(point.Object().Position(), Vec3(5, 0, 0));
    point.SetTarget(&boss);
    // Boss and hero share the same X, so Z alone shows how far the point moves ahead. Both cases
    // fit half the distance with a limit of 2: a boss at 3 gives 1.5, and one at 10 gives 2
    // instead of 5.
    for (const auto& [distance, ahead] : {std::pair{10.f, 2.f}, {3.f, 1.5f}}) {
        boss.SetPosition({5, 0, distance});
        Steps(1);
        EXPECT_NEAR(point.Object().Position().Z, ahead, 1e-4f) << distance;
    }
    Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::CHANGESTATE, BattleModeEnum::RUNAWAY});
    Steps(2);
    EXPECT_NEAR(point.Object().Position().Z, 1.5f, 1e-4f); // the camera ignores boss events of runaway battles
    Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::ENTER, BattleModeEnum::CHAPTER});
    Steps(2);
    EXPECT_NEAR(point.Object().Position().Z, 0, 1e-4f); // no boss is alive, so the camera point returns to the hero
}

TEST_F(SceneTest, ReportsWhenAllSceneArtIsLoadedOrMissing)
{
    std::vector<std::string> log;
    Events.On<LoadSceneResCompleteArgs>([&](const LoadSceneResCompleteArgs& e) { log.push_back(e.SceneAssetName); });
    Load(R"({"name":"Art","has":[["ScenePrefabLoadController",{"m_SceneName":"Street"}]]})");
    Steps(4);
    EXPECT_EQ(log, std::vector<std::string>{"Street_Res"});
    // The asset "None" cannot be loaded, yet the scene must still report completion, so the log
    // grows to two entries despite the errors.
    Load(R"({"name":"Art","has":[["ScenePrefabLoadController",{"m_SceneName":"Yard","assetNames":["None"]}]]})");
    Steps(6);
    EXPECT_EQ(log.size(), 2u);
    ASSERT_EQ(Errors.size(), 2u); // one error for the asset, one for the scene
    Errors.clear();
}
