/*
 * Draws forms into a picture and compares the colours of chosen pixels. Draw advances the
 * interface, clears to black, draws and stores the result in Now, which At reads, so a change to a
 * widget shows in At only after another Draw. One test covers stacking, clipping, fading and
 * hosted scene objects; the other mounts a temporary asset folder with one valid and one damaged
 * picture sheet.
 */
#include "engine/base/asset_readers.h"
#include "engine/base/files.h"
#include "engine/draw/png.h"
#include "engine/draw/renderer.h"
#include "engine/draw/texture.h"
#include "engine/gui/pictures.h"
#include "engine/world/world.h"
#include "tests/engine/draw/display.h"
#include "tests/engine/gui/forms.h"

#include <filesystem>

using namespace engine;

namespace {

struct FormPictureTest : FormsOn<DisplayTest> {
    Picture Now;
    void Draw()
    {
        Advance();
        const Color black{0, 0, 0, 1};
        Clear(&black);
        The<Gui>().Draw();
        Now = ReadPicture();
    }
    std::string At(int x, int y) const
    {
        const uint8_t* pixel = &Now.Pixels[size_t((y * Now.Width + x) * 4)];
        std::string name;
        // Rounding to sixteenths absorbs small differences in blending: 120 to 135 become 8, and
        // 255 becomes (255 + 8) / 16 = 16.
        for (int i = 0; i < 3; ++i) name += "rgb"[i] + std::to_string((pixel[i] + 8) / 16);
        return name;
    }
};

TEST_F(FormPictureTest, LaterWidgetsCoverEarlierOnes)
{
    Widget& form = Show(R"(<form name="F">
        <box name="low" fill="#0000FF" x="100" y="100" w="400" h="400" radius="40"/>
        <box name="host" x="200" y="200" w="200" h="200"/>
        <box name="high" fill="#00FF00" x="300" y="250" w="200" h="50"/>
        <pic name="pic" x="100" y="600" w="100" h="100"/>
        <box x="300" y="600" w="100" h="100" clip="yes"><box fill="#FFFFFF" w="300" h="50"/></box></form>)");
    // The sprite is centred on the host, whose middle is (300, 300). At 100 units per metre it
    // covers 250 to 350 in both directions, so the probes at x = 255 and x = 245 lie just inside
    // and just outside.
    SceneObject& object = The<World>().Make("effect");
    object.Add<Sprite>().SetColor({1, 0, 0, 1}); // the sprite covers one square metre
    form.At("host").Host(&object);
    form.At("pic").SetPicture(std::make_shared<Texture>(1, 1, PixelFormat::Color, "\x80\x00\x80\xff"));
    Draw();
    EXPECT_EQ(At(150, 150), "r0g0b16");
    // The circle of this corner has its centre at (140, 140), about 54 units from the probe, which
    // is more than the radius of 40.
    EXPECT_EQ(At(102, 102), "r0g0b0") << "a round corner";
    EXPECT_EQ(At(255, 345), "r16g0b0") << "100 units per metre, around the widget's middle";
    EXPECT_EQ(At(245, 345), "r0g0b16");
    EXPECT_EQ(At(345, 270), "r0g16b0") << "later widgets are drawn on top";
    EXPECT_EQ(At(150, 650), "r8g0b8");
    EXPECT_EQ(At(350, 620), "r16g16b16");
    EXPECT_EQ(At(450, 620), "r0g0b0") << "clipped";

    form.At("host").SetAlpha(0.5f);
    Draw();
    EXPECT_EQ(At(255, 345), "r8g0b8") << "the object fades with its widget";
    form.At("host").SetAlpha(1);
    form.At("host").SetX(500);
    // The probe at (150, 650) is the middle of the picture, so showing 0.3 of it leaves that point
    // black.
    form.At("pic").SetAmount(0.3f);
    Draw();
    EXPECT_EQ(At(255, 345), "r0g0b16");
    EXPECT_EQ(At(600, 300), "r16g0b0") << "the object moves with its widget";
    EXPECT_EQ(At(150, 650), "r0g0b0");
    // The Ref turns empty when the object is gone, which shows that removing the form also ends
    // the object it hosts.
    const Ref<SceneObject> hosted = &object;
    form.Remove();
    Advance();
    EXPECT_FALSE(hosted);
}

TEST_F(FormPictureTest, BrokenPictureFilesAreReportedAndSkipped)
{
    constexpr int size = 600; // larger than one upload step, so it is uploaded in parts
    std::vector<uint32_t> pixels(size * size, 0xFF00FF00);
    // The last quarter is 150 rows, so green changes to red at row 450, between the probes at 440
    // and 460.
    std::fill(pixels.end() - size * size / 4, pixels.end(), 0xFF0000FF);
    const TemporaryFolder folder;
    std::filesystem::create_directories(folder.Path + "/Assets/GameMain/UI");
    for (const auto& [name, page] :
         {std::pair{"Good", WritePng(size, size, pixels.data(), 1)}, {"Broken", "broken"}}) {
        gui::PictureSheet sheet;
        sheet.Pages = {page};
        sheet.Entries.push_back({"a", 0, 0, 0, size, size, size, size});
        WriteFile(folder.Path + "/Assets/GameMain/UI/" + name + ".pics", sheet.Write());
    }
    The<Assets>().Mount(folder.Path);
    The<AssetReaders>();
    Show("<form name='F'><pic src='Good/a' w='600' h='600'/><pic src='Broken/a' y='700' w='600' h='600'/></form>");
    auto& pictures = The<Gui>().Pictures();
    while (pictures.IsLoading("Good") || pictures.IsLoading("Broken")) Advance();
    Draw();
    EXPECT_EQ(At(300, 100) + At(300, 440) + At(300, 460) + At(300, 590), "r0g16b0r0g16b0r16g0b0r16g0b0");
    EXPECT_EQ(At(300, 1000), "r0g0b0");
    ASSERT_EQ(Errors.size(), 1u);
    EXPECT_TRUE(Errors[0].starts_with("Assets/GameMain/UI/Broken.pics: ")) << Errors[0];
    Errors.clear();
}

}
