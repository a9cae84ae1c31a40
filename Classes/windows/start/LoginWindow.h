#pragma once

#include "ui/IWindow.h"
#include "ui/PictureList.h"

// Where the player arrives after the update: he logs in through the phone's side, sees the server that he
// last played on, may choose another one, and enters the game.
class LoginWindow : public IWindow {
public:
    LoginWindow();

    static void addPictures(PictureList& list);  // what it will show

protected:
    void onLoad() override;
    void onTick() override { ++m_framesSinceLogin; }

private:
    void addHeroes();
    void showLoginPageBt();  // nobody is logged in
    void updateInfo();       // somebody is
    void showServer();
    void startLogin();
    void loginWithPassword();
    void enterGame();

    uint64_t m_framesSinceLogin = 0;
    std::string m_password;  // of the last login with one; never written anywhere
};
