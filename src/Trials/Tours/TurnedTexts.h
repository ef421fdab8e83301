#pragma once

#include <string>
#include <vector>

#include "Engine/Ui/Controls.h"
#include "Services/L.h"

namespace Tornik::UI
{
// What the menu's documents say, in the language that shows now, for a while: with the end of this they read as before.
// Whatever code has set meanwhile stays.
class TurnedTexts
{
public:
    explicit TurnedTexts(Ui::Element& root)
    {
        const auto texts = root.All<Ui::TextElement>();
        for (Ui::TextElement* const text : texts)
            _before.push_back({Ref<Ui::TextElement>(text), text->Text(), {}});
        L::LocalizeTree(root);
        for (std::size_t i = 0; i < texts.size(); ++i)
            _before[i].Turned = texts[i]->Text();
        std::erase_if(_before, [](const Kept& each) { return each.Text == each.Turned; });
    }
    TurnedTexts(const TurnedTexts&) = delete;
    TurnedTexts& operator=(const TurnedTexts&) = delete;
    ~TurnedTexts()
    {
        for (const Kept& each : _before)
            if (each.Of && each.Of->Text() == each.Turned)
                each.Of->SetText(each.Text);
    }

private:
    struct Kept
    {
        Ref<Ui::TextElement> Of;
        std::string Text;
        std::string Turned;
    };
    std::vector<Kept> _before;
};
}
