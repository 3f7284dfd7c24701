// A browser reads its locales once for all threads of a page. Here that holds nothing up.
new Intl.DateTimeFormat();
close();
