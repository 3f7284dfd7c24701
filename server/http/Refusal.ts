const texts: Readonly<Record<number, string>> = {
  400: 'Bad Request',
  403: 'Forbidden',
  404: 'Not Found',
  409: 'Conflict',
  500: 'Internal Server Error',
  503: 'Service Unavailable',
};

/** An error that answers a request which cannot be carried out; its message is for the sender. */
export class Refusal extends Error {
  readonly status: number;
  constructor(status: number, message: string) {
    super(message);
    this.status = status;
  }

  /** A refused sign-in says nothing but its number: that is how clients tell it from other failures. */
  response(): Response {
    if (this.status === 401) return new Response(null, { status: 401, statusText: '' });
    return Response.json(
      { Title: this.message },
      { status: this.status, statusText: texts[this.status] ?? 'Error' },
    );
  }
}
