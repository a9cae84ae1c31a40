#pragma once

#include "engine/TextInput.h"
#include "state/HeroCommentDataManager.h"
#include "ui/GrowingList.h"
#include "ui/IWindow.h"

// What players think of a hero. Popular opinions stand above the others; pulling the list beyond its end
// brings more. The player can agree, and add his own.
class HeroCommentWindow : public IWindow {
public:
    HeroCommentWindow();

protected:
    void onLoad() override;

private:
    using Comment = StruHeroCommentPanel::StruComment;

    void updateWidget();
    void fillIn(const Form& row, const Comment& comment);
    void showOrder(int order);
    void like(const Comment& comment);
    void write();

    GrowingList m_comments;
    engine::Weak<engine::EditBox> m_words;
};
