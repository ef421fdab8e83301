#include "Kit/ClampedText.h"

#include <any>
#include <cmath>
#include <string>

#include "Base/Text.h"

namespace Tornik::UI
{
namespace
{
constexpr std::string_view Dot = "·";

struct Whole
{
    std::string Text;
    int Lines = 1;
};

bool Fits(const Ui::Label& label, std::string_view text, float width, int lines)
{
    if (lines == 1)
        return label.MeasureFree(text).X <= width + 0.5f;
    return std::lround(label.MeasureExactly(text, width).Y / label.MeasureFree("Ag").Y) <= lines;
}

void Clamp(Ui::Label& label)
{
    const auto& whole = std::any_cast<const Whole&>(label.Data);
    const float width = label.ContentRect().Width;
    std::string text = whole.Text;
    std::string shown = text;
    while (width >= 1 && !text.empty() && !Fits(label, shown, width, whole.Lines))
    {
        const auto blank = text.rfind(' ');
        if (blank != text.npos && blank > 0)
            text.erase(blank);
        else
        {
            auto letters = Text::CodePoints(text);
            letters.pop_back();
            text.clear();
            for (const char32_t letter : letters)
                Text::AppendCodePoint(text, letter);
        }
        const auto trim = [&text] { text.erase(text.find_last_not_of(" ,;:.-") + 1); };
        for (trim(); text.ends_with(Dot); trim())
            text.erase(text.size() - Dot.size());
        shown = text + "…";
    }
    label.SetText(shown);
}
}

void ShowClamped(Ui::Label& label, std::string_view text, int lines)
{
    if (!std::any_cast<Whole>(&label.Data))
        label.On(Ui::EventKind::GeometryChanged, [&label](Ui::UiEvent&) { Clamp(label); });
    label.Data = Whole{std::string(text), lines};
    Clamp(label);
}
}
