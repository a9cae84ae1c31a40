#pragma once

// Turns scrambled table files back into text. Each call starts the key stream afresh, so one keyed object
// serves any number of buffers and the same call undoes itself.
class RC4 {
public:
    // Without key bytes the cipher stays as it was.
    void Init(const unsigned char* key, unsigned long length);
    void Crypt(unsigned char* buffer, unsigned long length) const;
    void PrintSBox() const;  // to standard output, for debugging

private:
    unsigned char m_box[256] = {};
};

class Crypt {
public:
    void Init(const unsigned char* key, unsigned long length) { m_cipher.Init(key, length); }
    void tDecode(unsigned char* buffer, unsigned long length) const { m_cipher.Crypt(buffer, length); }

private:
    RC4 m_cipher;
};
