#include "UI/News/NewsPictures.h"

#include <algorithm>

#include "Core/Meta/News/NewsArt.h"
#include "Core/Meta/Save/Lists.h"
#include "Engine/Ui/Image.h"
#include "Services/GameLog.h"

namespace Tornik::UI
{
namespace
{
constexpr std::string_view FaceClass = "portrait__";
}

void NewsPictures::Show(Ui::Element& art, const Core::Meta::NewsItem& item)
{
    std::erase_if(_wishes, [](const Wish& wish) { return !wish.Art; });
    auto wish = std::ranges::find(_wishes, &art, [](const Wish& each) { return each.Art.Get(); });
    if (wish == _wishes.end())
        wish = _wishes.insert(wish, {.Art = &art, .Class = {}, .Url = {}});
    const auto [name, url] = Core::Meta::NewsArt::Resolve(item);
    art.RemoveClass(wish->Class);
    art.AddClass(name);
    art.SetClass("news__art--char", name.starts_with(FaceClass));
    wish->Class = name;
    wish->Url = url;
    const auto known = _known.find(url);
    Apply(url, known == _known.end() ? nullptr : known->second);
}

std::vector<std::string> NewsPictures::Seen() const
{
    std::vector<std::string> urls;
    for (const Ui::Element* const art : _inView())
        for (const Wish& wish : _wishes)
            if (wish.Art == art && !wish.Url.empty())
                urls.push_back(wish.Url);
    return urls;
}

void NewsPictures::Load()
{
    if (_isLoading)
        return;
    for (const std::string& url : Seen())
        if (!_known.contains(url))
        {
            Fetch(url).Forget();
            return;
        }
}

void NewsPictures::Scrolled()
{
    const auto seen = Seen();
    for (auto known = _known.begin(); known != _known.end();)
        if (known->second && !Core::Meta::Lists::Contains(seen, known->first))
        {
            Apply(known->first, nullptr);
            known = _known.erase(known);
        }
        else
            ++known;
    Load();
}

Task<> NewsPictures::Fetch(std::string url)
{
    const std::weak_ptr<int> alive = _alive;
    _isLoading = true;
    _known[url] = nullptr;
    ImagePtr picture;
    try
    {
        const auto loading = _source(url);
        picture = co_await loading;
    }
    catch (const std::exception& error)
    {
        Services::GameLog::Warn(std::string("News: gorsel yuklenemedi: ") + error.what());
    }
    if (alive.expired())
        co_return;
    _isLoading = false;
    if (const auto known = _known.find(url); known != _known.end() && picture) // still wanted
    {
        known->second = picture;
        Apply(url, picture);
    }
    Load();
}

void NewsPictures::Apply(const std::string& url, const ImagePtr& picture)
{
    for (const Wish& wish : _wishes)
        if (wish.Art && wish.Url == url)
        {
            if (picture)
                wish.Art->Set(&Ui::Style::BackgroundImage, picture);
            else
                wish.Art->Unset(&Ui::Style::BackgroundImage);
        }
}

void NewsPictures::Clear()
{
    for (const Wish& wish : _wishes)
        if (wish.Art)
            wish.Art->Unset(&Ui::Style::BackgroundImage);
    _known.clear();
}
}
