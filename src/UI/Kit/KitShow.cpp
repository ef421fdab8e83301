/*
 * Opens one page as a document when the component starts, and removes it again with the component.
 */
#include "UI/Kit/KitShow.h"

#include "Base/Format.h"
#include "Engine/Ui/Panel.h"

namespace Tornik::UI
{
void KitShow::Started()
{
    _document = Ref<Ui::DocumentRoot>(Ui::Panel::Current().Open(Format("ui/show/Kit{0}.xml", _page)));
}

void KitShow::Destroyed()
{
    if (_document)
        _document->Remove();
}
}
