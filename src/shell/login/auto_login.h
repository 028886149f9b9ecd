#pragma once

// -AUTOLOGIN= names a file that remembers the last login, so that the next start asks nothing. Only this user can
// read it, and the password in it is sealed with his own key.
void ReadAutoLogin();   // into CLOptions; nothing once its password is forgotten
void ForgetAutoLogin(); // its password is refused: the next start asks
void WriteAutoLogin();  // the session that ends; says why when it can't
