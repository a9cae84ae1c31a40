#pragma once

#include <functional>
#include <string>

#include "engine/Widget.h"
#include "ui/Form.h"

// A question whose two buttons look as the caller wants: made, filled in, shown.
//     CusMessageBox* box = CusMessageBox::create(1, true);
//     box->setInfoText(langText(417));
//     box->setCallBackTow_R([] { ... });
//     box->show();
class CusMessageBox : public engine::Node, public Form {
public:
    // On the screen at once, but to be seen only after show(). With autoClose a tap on any button closes it.
    static CusMessageBox* create(int mode, bool autoClose) {
        return engine::make<CusMessageBox>(mode, autoClose);
    }
    bool init(int mode, bool autoClose);

    void setTitle(const std::string& text);
    void setInfoText(const std::string& text);
    // Pictures for the button's states; without one for a state the normal one stays.
    using Source = engine::TextureSource;
    void setBtRes_Left(const std::string& normal, const std::string& pressed, const std::string& disabled,
                       Source source = Source::File);
    void setBtRes_Right(const std::string& normal, const std::string& pressed, const std::string& disabled,
                        Source source = Source::File);
    void setCallBackTow_L(std::function<void()> action) { m_actions[1] = std::move(action); }
    void setCallBackTow_R(std::function<void()> action) { m_actions[2] = std::move(action); }

    void show();

    // Agreed with callers elsewhere
    void setBtRes_One(const std::string& normal, const std::string& pressed, const std::string& disabled,
                      Source source = Source::File);
    void setCallBackOne(std::function<void()> action) { m_actions[0] = std::move(action); }

private:
    void dress(int which, const std::string& normal, const std::string& pressed, const std::string& disabled,
               Source source);
    void onButton(int which);

    int m_mode = 0;
    bool m_autoClose = true;
    std::function<void()> m_actions[3];
};
