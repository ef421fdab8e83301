#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Base/Task.h"
#include "Core/Meta/News/NewsItem.h"
#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
// The pictures of the news. Each element shows at once what the game has for its item; one from the web is laid over it
// when it is here. They are loaded one at a time and only for what is in view, and go when they have left it.
class NewsPictures
{
public:
    using ImagePtr = std::shared_ptr<const Ui::Image>;
    using Source = std::function<Task<ImagePtr>(std::string url)>; // none for a picture that can't be had

    // `inView` names the elements that are seen now, the most important one first.
    NewsPictures(std::function<std::vector<Ui::Element*>()> inView, Source source)
        : _inView(std::move(inView)), _source(std::move(source))
    {
    }

    void Show(Ui::Element& art, const Core::Meta::NewsItem& item);
    void Load();     // what is in view and not there yet
    void Scrolled(); // which drops what has left it
    void Clear();

private:
    struct Wish
    {
        Ref<Ui::Element> Art;
        std::string Class;
        std::string Url;
    };
    [[nodiscard]] std::vector<std::string> Seen() const; // addresses
    Task<> Fetch(std::string url);
    void Apply(const std::string& url, const ImagePtr& picture);

    std::function<std::vector<Ui::Element*>()> _inView;
    Source _source;
    std::vector<Wish> _wishes;              // one for each element
    std::map<std::string, ImagePtr> _known; // none: it was asked for, and is on its way or nowhere
    bool _isLoading = false;
    std::shared_ptr<int> _alive = std::make_shared<int>();
};
}
