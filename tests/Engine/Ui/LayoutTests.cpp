#include <algorithm>
#include <cmath>
#include <memory>

#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Json.h"
#include "Engine/Ui/Layout.h"
#include "Engine/Ui/Properties.h"
#include "TestSupport.h"

namespace Tornik::Ui
{
namespace
{
// A box that may hold words of given widths, each 20 high, which break like a text.
struct TestBox : LayoutBox
{
    std::vector<float> Words;
    std::vector<std::unique_ptr<TestBox>> Owned;
    Json::Node Source;
    int Measured = 0;

    explicit TestBox(Json::Node node) : Source(node)
    {
        const Json::Node style = node.Find("style");
        for (const Property& property : Properties())
            if (const Json::Node value = property.Name.empty() ? Json::Node() : style.Find(property.Name))
            {
                const std::string text = value.AsText().value_or(ToText(value.AsNumber().value_or(0)));
                property.Assign(Style, property.Parse(text).value(), {});
            }
        const Json::Node words = node.Find("words");
        for (int i = 0; words && i < words.Count(); ++i)
            Words.push_back(static_cast<float>(*words.At(i).AsNumber()));
        const Json::Node children = node.Find("children");
        for (int i = 0; children && i < children.Count(); ++i)
        {
            Owned.push_back(std::make_unique<TestBox>(children.At(i)));
            Owned.back()->Above = this;
            Boxes.push_back(Owned.back().get());
        }
    }

    Vec2 MeasureContent(float width) override
    {
        ++Measured;
        if (Words.empty())
            return {};
        Vec2 size{0, 20};
        float line = 0;
        for (const float word : Words)
        {
            if (line > 0 && line + word > width + 0.01f)
            {
                line = 0;
                size.Y += 20;
            }
            line += word;
            size.X = std::max(size.X, line);
        }
        return size;
    }

    // How far this box or one inside it lies from where the browser put it.
    [[nodiscard]] float Distance(Vec2 origin = {}) const
    {
        if (Style.Display == Display::None)
            return 0;
        const Json::Node rect = Source.Find("rect");
        const Rect place{origin.X + Place.X, origin.Y + Place.Y, Place.Width, Place.Height};
        const float got[] = {place.X, place.Y, place.Width, place.Height};
        float distance = 0;
        for (int i = 0; i < 4; ++i)
            distance = std::max(distance, std::abs(got[i] - static_cast<float>(*rect.At(i).AsNumber())));
        for (const auto& box : Owned)
            distance = std::max(distance, box->Distance({place.X, place.Y}));
        return distance;
    }

    void LayOutAsRoot() { LayOut(*this, {Style.Width.Value, Style.Height.Value}); }
};

class AgainstBrowser : public testing::TestWithParam<const char*>
{
};

TEST_P(AgainstBrowser, EveryBoxLiesWithinHalfAUnit)
{
    const Json::Document cases(
        Files::ReadText(Tests::SourceFile(std::string("tests/Engine/Ui/Fixtures/") + GetParam())));
    ASSERT_GT(cases.Root().Count(), 100);
    for (int i = 0; i < cases.Root().Count(); ++i)
    {
        TestBox root(cases.Root().At(i));
        root.LayOutAsRoot();
        EXPECT_LE(root.Distance(), 0.5f) << "tree " << i;
    }
}

INSTANTIATE_TEST_SUITE_P(Trees, AgainstBrowser,
                         testing::Values("BrowserLayout.json", "BrowserMore.json", "BrowserMargins.json"));

TEST(Layout, AChangeLaysOutOnlyWhatItTouches)
{
    const Json::Document tree(R"({"style": {"width": "400px", "height": "300px"}, "children": [
        {"style": {"flex-direction": "row"}, "children": [{"words": [50, 60]}, {"words": [70]}]},
        {"children": [{"words": [80]}]}]})");
    TestBox root(tree.Root());
    root.LayOutAsRoot();
    TestBox& changed = *root.Owned[0]->Owned[0];
    TestBox& neighbour = *root.Owned[0]->Owned[1];
    TestBox& distant = *root.Owned[1]->Owned[0];
    EXPECT_EQ(neighbour.Place, (Rect{110, 0, 70, 20}));
    const int before = distant.Measured;

    changed.Words.push_back(15);
    changed.Invalidate();
    root.LayOutAsRoot();
    EXPECT_EQ(neighbour.Place, (Rect{125, 0, 70, 20}));
    EXPECT_EQ(distant.Measured, before);

    const int all = changed.Measured;
    root.LayOutAsRoot();
    EXPECT_EQ(changed.Measured, all);
}
}
}
