// The browser keeps what earlier test files stored.
localStorage.clear();
